// The newbie race teaches driving by a recorded drive: it goes on only while the player does what the current lesson asks
// for. Lessons are rows of the table guideData; lists of their numbers come from the view (before and after the race) and
// from trigger areas on the track.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"

class IOperationPanel;
class NoobGuideView;
struct guideData;

/// What is known of one run through the newbie race.
struct NoobGuideRun {
    Ref<SceneObject> m_singleRace;                      ///< the race's own view
    std::shared_ptr<IOperationPanel> m_operationPanel;  ///< of the chosen layout of buttons
    std::string m_curOnOperation, m_curCamera;          ///< the chosen items, by name
    std::string m_preGuide, m_postGuide;                ///< lessons before and after the race
    int m_curGuide = -1, m_lastGuide = -1;
    std::vector<int> m_guides;                             ///< the list under way
    int m_curParse = 0;                                    ///< place in it
    std::vector<int> m_shortOperations, m_longOperations;  ///< still to be pressed once, and to be held
    int m_curPausePriority = 0;
    bool isRaceOver = false;
};

class NoobGuideModule final : public Singleton<NoobGuideModule> {
public:
    void RegisterNetMsg();                                     ///< once, when the tables are there
    static bool IsFinishNoobGuide();                           ///< the player has driven it, as the server says
    static void ReportProgress(int property, uint64_t value);  ///< an Enum_ClientPart_Prop that the server shall keep
    void Destroy();                                            ///< at logout

    // the way through it
    void EnterNoobGuide();
    void InitUI(Ref<SceneObject> singleRace);  ///< the race stands still until a layout of buttons is chosen
    void OnOperation();                        ///< it is
    void PostGuide();                          ///< the race is over
    void FinishNoobGuide();                    ///< the camera is chosen last
    void FinishSetCamera();
    int rewardCarType() { return std::exchange(m_rewardCarType, 0); }  ///< the car it gave; reading it forgets it

    // lessons; texts hold their numbers, separated by ";"
    void SetPrePostGuide(const std::string& pre, const std::string& post);
    void ParseGuides(const std::string& guides);  ///< replaces the list under way
    void FinishGuide();                           ///< the current one is done
    void StopGuide_LongOperation(const std::string& guide);
    void UpdateOperations(NoobGuideView& view);  ///< each frame of a lesson on the buttons
    /// Of the race: 0 stands still. A lower priority than that in force changes nothing, except 0.
    void SetPause(float timeValue, int priority, bool needStopAudio);
    void SetTurnHint(int turn, bool isShow);  ///< a sign of the track: 1 left, 2 right, else get ready
    /// A driving button of the race view: 1 left, 2 right, 3 drift, 4 nitro.
    void UpdateUserInput(int operationType, bool isOn);

    /// Copies a record from the scene's bundle to where records are read from; false when there is none.
    static bool LoadingRecord(const std::string& recordName);

    Delegate<uint32_t> GameStartWaitForSever;  ///< the server has told how far the player is; gives the part's number
    bool WaitForSeverChangeSign = false;       ///< it has, since the login: the garage waits for it
    bool m_beenEnterNoobGuide = false;
    NoobGuideRun run;

private:
    Ref<NoobGuideView> NoobGuidePanel();
    void ParseGuide(int guide);
    void ParseNextGuide();
    void ParseOperations(const guideData& row);
    void SetTypeText(const guideData& row);
    void OnReceiveAward(const NetMsgPtr& msg);

    Ref<NoobGuideView> m_noobGuidePanel;
    RoutineHandle m_loadGarage;  ///< waits for the reward, but not for long
    int m_rewardCarType = 0;
};
