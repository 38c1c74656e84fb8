// Cuts a text with markup so that it can appear letter by letter: never through a tag, and with the tag that the cut
// falls into closed again.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

class RichEffectHandler {
public:
    explicit RichEffectHandler(const std::string& originString);

    int GetContentLength() const { return int(m_typeContent.size()); }  ///< visible characters
    int FixIndex(int index) const;  ///< of the next visible character from there on; -1 past the last
    /// The text up to and including the character at `index`; from GetContentLength on all of it. False at its end,
    /// except for a text that ends with a tag: stop typing when the index has reached GetContentLength as well.
    bool SubRichEffect(int index, std::string& subString) const;
    /// The text up to its `count`-th visible character: grows evenly, whatever tags it has.
    std::string FirstLetters(int count) const;

private:
    struct Tag {
        int index_begin = 0, index_end = 0;  ///< positions of '<' and '>'
        bool Contains(int index) const { return index_begin <= index && index <= index_end; }
    };
    struct RichEffect {
        Tag begin, end;
    };
    void Scan();
    std::u16string CutAtCharacter(int index) const;
    int BesideTag(int index) const;
    static std::string WithLineBreaks(const std::u16string& text);

    std::u16string m_originString;
    std::vector<int> m_typeContent;             ///< positions of the visible characters, rising
    std::vector<RichEffect> m_typeTextNEffect;  ///< pairs of tags, in the order in which they close
};
