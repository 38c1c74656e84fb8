// Shows the buttons of the race view one after another, as the newbie race teaches them, and points at the one to press.
// Each layout of buttons has a class that knows its names; the hints lie in the guide's view.
// Operations: 1 steer left, 2 steer right, 3 drift, 4 nitro.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/hud/HudTypes.h"

class NoobGuideView;

class IOperationPanel {
public:
    virtual ~IOperationPanel() = default;

    void Init(const Ref<SceneObject>& singleRacePanel, const Ref<NoobGuideView>& noobGuideView);
    void ShowUI(int operationType);                                                                   ///< its buttons
    void SetOperationHint_Text(const std::vector<int>& operations, const std::vector<int>& strings);  ///< in pairs
    void SetOperationHint_Eff(int operationType);
    void HideOperationHint();
    void SetTurnHint(int turn, bool isShow);  ///< 1 left, 2 right, else get ready

protected:
    /// How a hint stands to its button.
    struct Hint {
        const char* button;
        bool isLeftBox, isBig;
        Vector2 pivot;  ///< of the text's box on the button's middle; outside 0 to 1 the box stands apart
        const char* finger;
    };
    IOperationPanel(const char* panel, InputPanelType type) : panelName(panel), panelType(type) {}
    virtual std::vector<const char*> ButtonsOf(int operationType) const = 0;
    virtual Hint HintFor(int operationType, int lastHint) const = 0;

private:
    const char* panelName;
    InputPanelType panelType;
    Ref<SceneObject> controls, guide;
    std::map<int, std::string> m_hintTextDic;
    int shownHint = 0, m_lastOperationHint = 0;
};

/// Buttons for both hands.
class OperationPanel_Double final : public IOperationPanel {
public:
    OperationPanel_Double() : IOperationPanel("ControlPanel1", InputPanelType::eType1) {}

private:
    std::vector<const char*> ButtonsOf(int operationType) const override;
    Hint HintFor(int operationType, int lastHint) const override;
};

/// Steering at the left, everything else at the right.
class OperationPanel_Single final : public IOperationPanel {
public:
    OperationPanel_Single() : IOperationPanel("ControlPanel3", InputPanelType::eType3) {}

private:
    std::vector<const char*> ButtonsOf(int operationType) const override;
    Hint HintFor(int operationType, int lastHint) const override;
};
