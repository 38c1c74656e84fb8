#pragma once

#include "game/core/Game.h"

/// Counts the wait for a server, and turns from a waiting picture into a box when the time is up.
class ServerTimeoutPanel final : public Component {
public:
    static void Describe(ClassDescription<ServerTimeoutPanel>& about);

    int WaitingTime() const { return waitingTime; }
    void SetWaitingTime(int value) { waitingTime = value; }
    void DestoryPanel();  ///< closes the view

    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowBox(bool isBox);

    int waitingTime = 0;  ///< s
    float m_curTime = 0;  ///< s waited
    bool m_isTimeout = false;
};
