/*
 * Shows one of two sprites by status and flips the status when its object is clicked. The click
 * handler is registered while the component is enabled and removed when it is disabled, so
 * OnEnabled and OnDisabled have to stay a pair.
 */
#include "game/ui/UISwitchButton.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "game/ui/UIEventTriggerListener.h"

void UISwitchButton::Describe(ClassDescription<UISwitchButton>& about) {
    about.Field("AutoSwitch", &UISwitchButton::AutoSwitch);
    about.Field("BtnStatus", &UISwitchButton::BtnStatus);
    about.Field("NormalBtn", &UISwitchButton::NormalBtn);
    about.Field("SelectBtn", &UISwitchButton::SelectBtn);
}

void UISwitchButton::OnCreate() {
    if (!NormalBtn) Log::Error("没有设置按钮基础状态");
}

void UISwitchButton::OnEnabled() {
    // Brings the picture in line with BtnStatus, which may have been assigned directly.
    SetStatus(BtnStatus);
    RegisterEvent();
}

void UISwitchButton::RegisterEvent() { UIEventTriggerListener::Get(&Owner())->onClick.Add(this, &UISwitchButton::OnClick); }
void UISwitchButton::UnRegisterEvent() { UIEventTriggerListener::Get(&Owner())->onClick.Remove(this, &UISwitchButton::OnClick); }

void UISwitchButton::SetStatus(Status status) {
    BtnStatus = status;
    const std::shared_ptr<Sprite>& picture = status == Status::Select ? SelectBtn : NormalBtn;
    // Without a sprite for the new status the old picture stays, though BtnStatus has changed.
    if (Ref<Image> image = GetComponent<Image>(); image && picture) image->SetSprite(picture);
}

void UISwitchButton::OnClick(SceneObject*) {
    if (AutoSwitch) SetStatus(BtnStatus == Status::Select ? Status::Normal : Status::Select);
}
