// What is shown between the finish of a race and its result: one of three announcements; in online races the player's
// figures fly in after it. The ends of the animations drive everything.
#pragma once

#include <array>

#include "game/core/Game.h"

namespace engine {
class AnimationPlayer;
class Text;
}  // namespace engine

enum class CompleteRaceType { All, Finish, No1, End };

class CompleteRaceAnim final : public Component {
public:
    static void Describe(ClassDescription<CompleteRaceAnim>& about);
    static Ref<CompleteRaceAnim> Instance() { return m_instance; }

    void RegAnimCallback(const Delegate<>& callback, CompleteRaceType type);  ///< called once, when that one is over
    void Play(CompleteRaceType type);

    // the ends of the animations
    void ShowStat(CompleteRaceType type);
    void StartShowData() { StartRoutine(ShowData()); }
    void ShowResult();
    void Finish() { EndOf(CompleteRaceType::Finish); }
    void No1() { EndOf(CompleteRaceType::No1); }
    void End() { EndOf(CompleteRaceType::End); }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroyed() override;

    bool m_isPVERecvPrize = false;  ///< set by scripts: the campaign's prize has arrived

private:
    /// An announcement and who waits for its end.
    struct Announcement {
        const Ref<AnimationPlayer>& animation;
        Delegate<>& ended;
    };
    Announcement Of(CompleteRaceType type);
    void EndOf(CompleteRaceType type);
    void AddEndEvent(const Ref<AnimationPlayer>& animation, const char* operation);
    std::array<Ref<Text>, 6> Figures() const { return {m_snitro, m_speed, m_turbine, m_collide, m_nitro, m_drift}; }
    Routine ShowData();
    Routine Wait2HideStat();

    static inline Ref<CompleteRaceAnim> m_instance;
    Ref<SceneObject> m_statPanel;
    Ref<AnimationPlayer> m_showStatAnim, m_hideStatAnim, m_finishAnim, m_no1Anim, m_endAnim;
    Ref<Text> m_nitro, m_turbine, m_snitro, m_drift, m_collide, m_speed;  ///< each in a row of its own
    Delegate<> m_finish, m_no1, m_end;
    CompleteRaceType m_type = CompleteRaceType::All;
};

/// Stands on each animated object and passes on the end of its animation.
class CompleteRaceAnimCall final : public Component {
public:
    static void Describe(ClassDescription<CompleteRaceAnimCall>& about);
    void Finish() { Announced(CompleteRaceType::Finish); }
    void No1() { Announced(CompleteRaceType::No1); }
    void End() { Announced(CompleteRaceType::End); }
    void ShowStat();
    void HideStat();

private:
    static void Announced(CompleteRaceType type);
};
