#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// Small things that several views and tables share.
class CommonFuntion final : public Singleton<CommonFuntion> {
public:
    enum class QualityIcon { eS = 1, eA, eB, eC, eD, eE, eMax };

    static void Describe(ClassDescription<CommonFuntion>& about);

    template <class T>
    static Ref<T> GetComponent(SceneObject* object) {
        return object ? object->GetComponent<T>() : nullptr;
    }
    static std::string GetQualityFrameIconName(int qualityID);  ///< 1 the best, "" outside 1 to 6

    /// The parts of `str` that are numbers. Without a text the first gives one 0, the second nothing.
    static std::vector<int> StringSplitGetIntList(const std::optional<std::string>& str, char c);
    static std::optional<std::vector<float>> StringSplitGetFloatList(const std::optional<std::string>& str, char c);
};
