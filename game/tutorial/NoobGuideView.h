// Lies over the race view in the newbie race and shows one panel for each kind of lesson; the list of tasks stays once it is
// there.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/audio/SoundInstance.h"
#include "engine/ui/PointerData.h"
#include "game/core/Game.h"
#include "game/ui/RichEffectHandler.h"

namespace engine {
class Text;
}

class NoobGuideView final : public Component {
public:
    static void Describe(ClassDescription<NoobGuideView>& about);

    /// Panels; 1 to 4 are also the kinds of lessons in the table guideData.
    enum GuideType { chooseOperation, operation, dialog, task, success, chooseCamera };
    void SetGuideType(int guideType);
    void HideGuidePanel();
    void SetTypeText(const std::string& textCom, const std::string& text);  ///< the next dialogue writes it
    void FinishTask(int operation);                                         ///< one more of what a task counts

    // what the player holds; operations as in OperationPanel.h
    void UpdateUserInput(int operationType, bool isOn);
    bool IsFinishOperation(int operation) const;

    // buttons
    void SetOperation();
    void FinishSetCamera();
    void ClickNFinishGuide();
    void LeaveNoobScreen();

    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

    std::string m_preGuide, m_postGuide;  ///< lessons before and after the race, separated by ";"
    int m_netLogStep = 0;                 ///< what the server keeps as the player's step at the end
    int m_countdown = 3;                  ///< s until a dialogue goes on by itself
    float m_typeSpeed = 0.1f;             ///< s for each letter
    bool m_isOperating = false;           ///< a lesson on the buttons is under way

private:
    struct NoobGuideTask {
        bool Finish();       ///< true with the last one
        void FinishLater();  ///< a second after that
        int m_cur = 0, m_total = 0;
        std::string m_taskName;
        uint64_t m_netState = 0;
        Ref<SceneObject> item;
    };
    void ShowGuidePanel(const std::string& panel);
    void AddTask();
    void StartType();
    void Type();
    void FinishType();
    Routine Countdown(Ref<Text> text, int seconds);
    static Routine FinishTaskLater(std::shared_ptr<NoobGuideTask> task);
    void ReadKeys();

    int m_curGuideType = 0;
    bool m_canType = false;
    Ref<Text> m_textCom;
    RichEffectHandler m_richEffHandler{""};
    double m_startTypeTime = 0;
    RoutineHandle m_coCountdown;
    SoundInstance m_AudioEventType;
    std::map<int, std::shared_ptr<NoobGuideTask>> m_taskDic;  ///< by the operation that they count
    int m_curTask = 1;                                        ///< row of the next one
    bool m_left = false, m_right = false, m_drift = false, m_nitro = false;
};

/// One item of a choice; its name is what is chosen.
class NoobGuide_Choose final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<NoobGuide_Choose>& about);
    void OnStart() override;
    uint32_t ReceivedEvents() const override { return EventBit(PointerEventKind::PointerClick); }
    void OnPointerClick(PointerData&) override { Choose(); }
    void IsOn(bool isOn);

    Ref<SceneObject> m_onBG;  ///< shown while it is chosen
    int m_chooseType = 0;     ///< 1 layout of the buttons, 2 camera

private:
    void Choose();
};

/// Ends a lesson when the animation beside it has played for a second.
class WaitSucceedAnimationFinishThing final : public Component {
public:
    static void Describe(ClassDescription<WaitSucceedAnimationFinishThing>& about);
    void OnStart() override;
    void ResumeTimeScale();
};
