#pragma once

#include "game/core/Game.h"
#include "game/tutorial/UIGuideClicks.h"
#include "game/ui/RichEffectHandler.h"

namespace engine {
class Text;
}

/// Shows one step of the guide through the menus: a dialogue that writes itself, or a shade with one control above it.
class UIGuideView final : public Component {
public:
    static void Describe(ClassDescription<UIGuideView>&) {}

    void SetGuideType(int guideType);  ///< 1 centre dialogue, 2 small, 3 at the bottom, 4 click
    void SetDialogText(int text);      ///< a row of stringGuideData
    void HidePanels();
    /// Beside the control; nothing without one.
    void SetEff_Correct(const Ref<SceneObject>& control, const UIGuideEff& eff, int sortingOrder);
    void SetEff_Error(const Ref<SceneObject>& control, const UIGuideEff& eff, int sortingOrder);  ///< on a wrong click

    void OnFrame() override;

private:
    void FinishType();

    int m_curGuideType = 0;
    bool m_canType = false;
    Ref<Text> m_textCom;
    RichEffectHandler m_richEffHandler{""};
    float m_supTypeIndex = 0;  ///< letters shown
};
