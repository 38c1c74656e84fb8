#pragma once

#include "game/core/Game.h"
#include "game/ui/MessageBox.h"

/// Of the tips view: ends the tip when its time is up.
class MessageBoxAni final : public Component {
public:
    static void Describe(ClassDescription<MessageBoxAni>& about);

    Ref<SceneObject> ImgBg, txtMessage;

    void OnEnabled() override { curTime = 0; }
    void OnFrame() override;

private:
    float curTime = 0;  ///< s that the tip has been on screen
    std::weak_ptr<MessageBox::msgInfo> timed;
};
