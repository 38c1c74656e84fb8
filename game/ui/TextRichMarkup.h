// Finds the links and pictures of a TextRich. Positions count 16-bit characters.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class TextRichMarkup {
public:
    /// <a href=NAME>TEXT</a>. TEXT may hold one <color=#RRGGBB>...</color>: then that is all that is shown of it.
    struct Link {
        size_t start = 0, end = 0;
        std::string name, color;  ///< color "" unless it has its own
        std::u16string text;
    };
    static std::vector<Link> FindLinks(std::u16string_view text);

    /// <quad name=NAME size=N width=N offsetX=N offsetY=N assetbundle=BUNDLE />; others are no pictures.
    struct Picture {
        int start = 0, end = 0;
        std::string name, bundle;
        float size = 0;
        int offsetX = 0, offsetY = 0;
    };
    static std::vector<Picture> FindPictures(std::u16string_view text);
};
