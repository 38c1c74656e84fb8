/*
 * Counts how long the current tip has been up and, once MessageBox's `msgTime` is reached, calls
 * its script function and lets ShowNext go on. While `isFade` is set it also dims both parts of
 * the view.
 */
#include "game/ui/MessageBoxAni.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Graphic.h"

void MessageBoxAni::Describe(ClassDescription<MessageBoxAni>& about) {
    about.Field("ImgBg", &MessageBoxAni::ImgBg);
    about.Field("txtMessage", &MessageBoxAni::txtMessage);
}

void MessageBoxAni::OnFrame() {
    // One that comes while another is still up has its full time.
    if (timed.lock() != MessageBox::showingMsgInfo) curTime = 0;
    timed = MessageBox::showingMsgInfo;
    curTime += Time::UnscaledFrameTime();
    if (curTime >= MessageBox::msgTime) {
        // Held here because the function may call Reset or show another message, which replaces
        // `showingMsgInfo`.
        MessageBox::Message tip = MessageBox::showingMsgInfo;
        if (tip && tip->cancelLuaFunc) Guarded("end of a tip", [&] { tip->cancelLuaFunc->Call({}); });
        MessageBox::ShowNext();
        curTime = 0;
    }
    if (!MessageBox::isFade) return;
    MessageBox::fadeTime -= Time::UnscaledFrameTime();
    if (MessageBox::fadeTime <= 0) return MessageBox::ShowNext();
    // The fade starts at 0.25 s, so 0.125 s left gives an alpha of 0.5.
    for (const Ref<SceneObject>& part : {ImgBg, txtMessage})
        if (Ref<Graphic> graphic = part ? part->GetComponent<Graphic>() : nullptr)
            graphic->SetColor({1, 1, 1, MessageBox::fadeTime * 4});
}
