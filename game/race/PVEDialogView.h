// Types the lines of a stage's dialogue, the speaker beside them at the left or right. A typed line waits for a click, and
// goes by itself when its seconds are over.
#pragma once

#include <optional>
#include <string>

#include "engine/audio/SoundInstance.h"
#include "game/core/Game.h"
#include "game/ui/RichEffectHandler.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

class PVEDialogView final : public Component {
public:
    static void Describe(ClassDescription<PVEDialogView>& about);

    // a line, in this order
    void SetTypeText(const std::string& s);
    void SetTypeSound(const std::string& typeSound);
    void SetDialogChar(int charPos, const std::string& charTexture, const std::string& charTexture2);
    void SetIgnore(int canIgnore);
    void StartType();

    void ContinueClick();
    void Ignore();  ///< the whole dialogue

    void OnFrame() override;
    void OnDisabled() override { StopTyping(); }

    int m_countdownSeconds = 0;  ///< left to read the line
    bool m_finishStage = false;  ///< the stage was won before

private:
    void FinishType();
    void StopTyping();
    void ShowSeconds();
    Routine __Countdown();

    // authored
    Ref<Text> m_textLeft, m_textRight, m_continueLeft, m_continueRight;
    Ref<SceneObject> m_panelLeft, m_charLeft, m_panelRight, m_charRight;
    Ref<Button> m_ignore;

    // the present line
    std::optional<RichEffectHandler> m_richEffHandler;
    int m_contentLength = 0;
    float m_typeTime = 0;        ///< s for the whole line
    double m_startTypeTime = 0;  ///< real time
    bool m_canType = false;      ///< it is being typed
    bool m_canContinue = false;  ///< it waits for a click
    Ref<Text> m_curText, m_curContinue;
    SoundInstance m_AudioEventType;
    RoutineHandle m_coCountdown;
    bool m_canIgnore = false;
};
