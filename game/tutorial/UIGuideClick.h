#pragma once

#include <optional>
#include <utility>

#include "game/core/Singleton.h"

/// Keeps the step whose control a finger has just left. The guide hears of it a second later, or when the scene has come
/// that the click asked for.
class UIGuideClick final : public Singleton<UIGuideClick> {
public:
    void SetFinishGuide(int state, int step);
    void FinishGuide();                   ///< a scene has come
    void Destroy() { toFinish.reset(); }  ///< at logout

private:
    std::optional<std::pair<int, int>> toFinish;  ///< state and step
};
