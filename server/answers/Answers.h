#pragma once

class PracticeServer;

// What each kind of server answers, a file each.
void AnswerDirectory(PracticeServer& server);  ///< where the login server is
void AnswerLogin(PracticeServer& server);      ///< accounts and worlds
void AnswerGate(PracticeServer& server);       ///< the way in, pings, characters
void AnswerGarage(PracticeServer& server);     ///< cars, paint, riders
void AnswerScripts(PracticeServer& server);    ///< calls that the client's scripts make, log lines, the time

inline void AnswerEverything(PracticeServer& server) {
    AnswerDirectory(server);
    AnswerLogin(server);
    AnswerGate(server);
    AnswerGarage(server);
    AnswerScripts(server);
}
