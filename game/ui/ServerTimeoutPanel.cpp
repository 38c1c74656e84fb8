/*
 * Adds up scaled frame time against a limit taken once from ServerTimeoutHandler, then swaps the
 * loading effect for the message box and tells the handler that the wait ran out.
 */
#include "game/ui/ServerTimeoutPanel.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"

void ServerTimeoutPanel::Describe(ClassDescription<ServerTimeoutPanel>& about) {
    about.Operation("DestoryPanel", &ServerTimeoutPanel::DestoryPanel);
}

void ServerTimeoutPanel::OnCreate() {
    waitingTime = ServerTimeoutHandler::WaitingTime();
    ShowBox(false);
}

void ServerTimeoutPanel::OnFrame() {
    if (m_isTimeout) return;
    // A limit of 0 runs out on the first frame, since 0 < 0 fails.
    if (m_curTime < waitingTime) {
        m_curTime += Time::FrameTime() * Time::Scale();
        return;
    }
    // Stays set, so the handler hears of the timeout once per panel.
    m_isTimeout = true;
    ShowBox(true);
    ServerTimeoutHandler::Timeout();
}

void ServerTimeoutPanel::ShowBox(bool isBox) {
    if (Ref<SceneObject> box = Place().Find("MsgBox_bg")) box->SetActive(isBox);
    if (Ref<SceneObject> waiting = Place().Find("fx_ui_loading")) waiting->SetActive(!isBox);
}

void ServerTimeoutPanel::DestoryPanel() { UIManager::instance()->DestroyUI("ServerTimeoutPanel"); }
