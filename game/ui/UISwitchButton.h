#pragma once

#include <memory>

#include "engine/ui/Sprite.h"
#include "game/core/Game.h"

/// A picture with two states that a click switches between.
class UISwitchButton final : public Component {
public:
    enum class Status { Normal = 0, Select = 1 };
    static void Describe(ClassDescription<UISwitchButton>& about);

    bool AutoSwitch = true;  ///< off: clicks change nothing
    Status BtnStatus = Status::Normal;
    std::shared_ptr<Sprite> NormalBtn, SelectBtn;

    void SetStatus(Status status);
    void OnClick(SceneObject* clicked);
    void RegisterEvent();
    void UnRegisterEvent();

    void OnCreate() override;
    void OnEnabled() override;
    void OnDisabled() override { UnRegisterEvent(); }
};
