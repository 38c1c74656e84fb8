/*
 * Plays an announcement at the end of a race and tells whoever registered for it when it is over.
 * Events at the ends of the clips call CompleteRaceAnimCall by name, which passes them to the one
 * living panel. In a ePVERace the announcement then ends at once. In other races the path is
 * longer: ShowStat writes the figures, ShowData flies them in, Wait2HideStat fades them out, and
 * ShowResult finally ends the announcement that m_type remembers.
 */
#include "game/race/CompleteRaceAnim.h"

#include <functional>

#include "engine/animation/AnimationPlayer.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/AudioCommon.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"

void CompleteRaceAnim::Describe(ClassDescription<CompleteRaceAnim>& about) {
// The text of the name comes from the member itself, so renaming a member also changes the name
// under which it is described.
#define FIELD(name) about.Field(#name, &CompleteRaceAnim::name)
    FIELD(m_statPanel), FIELD(m_showStatAnim), FIELD(m_hideStatAnim), FIELD(m_finishAnim), FIELD(m_no1Anim),
        FIELD(m_endAnim);
    FIELD(m_nitro), FIELD(m_turbine), FIELD(m_snitro), FIELD(m_drift), FIELD(m_collide), FIELD(m_speed);
#undef FIELD
}

namespace {
constexpr float rowOffset = 1334;  ///< units by which the rows wait outside, to the left
constexpr float firstScale = 2;    ///< from which the figures shrink to their size
constexpr float pairDelay = 0.5f;  ///< s between two pairs of figures
constexpr float holdTime = 2;      ///< s that all of them stand

// Without an animation or clip the length is 0, and the movements and fades that use it take no
// time.
float LengthOf(const Ref<AnimationPlayer>& animation) {
    return animation && animation->clip ? animation->clip->length : 0;
}
Transform& RowOf(const Text& figure) { return *figure.Place().Parent(); }
void StartEffect(const Ref<Text>& figure) {
    Ref<SceneObject> effect = figure ? RowOf(*figure).Find("fx_UI_jiesuanshuzi") : nullptr;
    if (effect) effect->SetActive(true);
}
}  // namespace

// --- life -----------------------------------------------------------------------------------------------------------

void CompleteRaceAnim::OnCreate() {
    m_instance = this;
    if (m_statPanel) m_statPanel->SetActive(false);
}

void CompleteRaceAnim::OnDestroyed() {
    // A newer panel may have taken the place before this one goes; it must stay registered.
    if (m_instance == Ref<CompleteRaceAnim>(this)) m_instance = nullptr;
}

void CompleteRaceAnim::OnStart() {
    AddEndEvent(m_finishAnim, "Finish");
    AddEndEvent(m_no1Anim, "No1");
    AddEndEvent(m_endAnim, "End");
    AddEndEvent(m_showStatAnim, "ShowStat");
    AddEndEvent(m_hideStatAnim, "HideStat");
    // Moves the rows out to where ShowData fetches them from: a row at x = 200 waits at -1134 and
    // flies back by the same 1334. The shift is made once, so it pays for one flight only.
    for (const Ref<Text>& figure : Figures()) {
        if (!figure) continue;
        Vector3 place = RowOf(*figure).LocalPosition();
        RowOf(*figure).SetLocalPosition({place.x - rowOffset, place.y, place.z});
        figure->Place().SetLocalScale({firstScale, firstScale, 1});
    }
}

void CompleteRaceAnim::AddEndEvent(const Ref<AnimationPlayer>& animation, const char* operation) {
    // The event sits at the very end of the clip and carries the operation only as text, which
    // must match a name in CompleteRaceAnimCall::Describe.
    if (!animation) Log::Error("animation is null!");
    else if (!animation->clip) Log::Error("animation " + animation->Owner().Name() + " has no clip!");
    else animation->AddEvent(animation->clip->name, animation->clip->length, operation);
}

// --- the announcement -----------------------------------------------------------------------------------------------

CompleteRaceAnim::Announcement CompleteRaceAnim::Of(CompleteRaceType type) {
    // The result refers to the members themselves, so assigning to `ended` changes the panel. All
    // has no announcement of its own and falls through to Finish; callers that must tell them
    // apart check first.
    if (type == CompleteRaceType::No1) return {m_no1Anim, m_no1};
    if (type == CompleteRaceType::End) return {m_endAnim, m_end};
    return {m_finishAnim, m_finish};
}

void CompleteRaceAnim::RegAnimCallback(const Delegate<>& callback, CompleteRaceType type) {
    if (type != CompleteRaceType::All) Of(type).ended = callback;
    else m_finish = m_no1 = m_end = callback;
}

void CompleteRaceAnim::Play(CompleteRaceType type) {
    const Ref<AnimationPlayer>& animation = Of(type).animation;
    // All has to be refused here, because Of would have given the Finish animation for it.
    if (type == CompleteRaceType::All || !animation) return;
    animation->Owner().SetActive(true);
    animation->Play();
    AudioSounds::AudioCommon::PlaySoundOnObj(&animation->Owner());
}

void CompleteRaceAnim::EndOf(CompleteRaceType type) {
    Announcement announcement = Of(type);
    // The callback is taken out of its member before it is called, so it runs once only, and one
    // that it registers for the same type while running is kept.
    std::exchange(announcement.ended, {})();
    if (announcement.animation) announcement.animation->Owner().SetActive(false);
}

void CompleteRaceAnimCall::Describe(ClassDescription<CompleteRaceAnimCall>& about) {
    about.Operation("Finish", &CompleteRaceAnimCall::Finish);
    about.Operation("No1", &CompleteRaceAnimCall::No1);
    about.Operation("End", &CompleteRaceAnimCall::End);
    about.Operation("ShowStat", &CompleteRaceAnimCall::ShowStat);
    about.Operation("HideStat", &CompleteRaceAnimCall::HideStat);
}

// Decides what follows an announcement. Outside a ePVERace its callback has to wait until the
// figures have been shown.
void CompleteRaceAnimCall::Announced(CompleteRaceType type) {
    Ref<CompleteRaceAnim> panel = CompleteRaceAnim::Instance();
    if (!panel) return;
    if (RaceMode::instance()->CurRaceType != RaceType::ePVERace) panel->ShowStat(type);
    else if (type == CompleteRaceType::Finish) panel->Finish();
    else if (type == CompleteRaceType::No1) panel->No1();
    else panel->End();
}
void CompleteRaceAnimCall::ShowStat() {
    if (auto panel = CompleteRaceAnim::Instance()) panel->StartShowData();
}
void CompleteRaceAnimCall::HideStat() {
    if (auto panel = CompleteRaceAnim::Instance()) panel->ShowResult();
}

// --- the player's figures -------------------------------------------------------------------------------------------

void CompleteRaceAnim::ShowStat(CompleteRaceType type) {
    // Kept for ShowResult, because the event that leads there does not say which announcement it
    // belongs to.
    m_type = type;
    auto race = RaceMode::instance()->RaceController();
    if (race && race->localCarScript) {
        const CarStatisticInfo& done = *race->localCarScript->CarRacingStatisticInfo();
        auto write = [](const Ref<Text>& text, int number) {
            if (text) text->SetText(ToText(number));
        };
        write(m_nitro, done.NitroLV1EjectingCount), write(m_turbine, done.TurboEjectiongCount);
        write(m_snitro, done.NitroLV2EjectingCount), write(m_drift, done.DriftingCount);
        // The average speed loses its fraction: 87.9 is shown as 87.
        write(m_collide, done.HitCount), write(m_speed, int(done.FinishSpeedAverage));
    }
    if (m_statPanel) m_statPanel->SetActive(true);
    if (!m_showStatAnim) return;
    m_showStatAnim->Owner().SetActive(true);
    m_showStatAnim->Play();
}

/// Three pairs, one after the other; the second of each takes twice as long.
Routine CompleteRaceAnim::ShowData() {
    // With a clip of 1 s the pairs start at 0, 0.5 and 1 s. In each, the first figure arrives
    // after 0.5 s and the second after 1 s, so the last one stands at 2 s and the hiding begins at
    // 4 s.
    float length = LengthOf(m_showStatAnim);
    auto flyIn = [](const Ref<Text>& figure, float seconds, std::function<void()> arrived) {
        if (!figure) return;
        Transform& row = RowOf(*figure);
        // The target is reckoned from where the row is now, so this relies on the shift made in
        // OnStart.
        auto move = Tweens::LocalMoveX(row, row.LocalPosition().x + rowOffset, seconds);
        if (arrived) move->OnComplete(arrived);
        Tweens::Scale(figure->Place(), 1, seconds);
    };
    const std::array<Ref<Text>, 6> figures = Figures();
    for (size_t pair = 0; pair < figures.size(); pair += 2) {
        Ref<Text> first = figures[pair], second = figures[pair + 1];
        bool isLast = pair + 2 == figures.size();
        flyIn(first, length / 2, {});
        // The second figure arrives last and therefore lights the effects of both; in the last
        // pair it also starts the hiding. The movement may outlast the panel, hence the reference
        // that is checked before use.
        flyIn(second, length, [first, second, isLast, panel = Ref(this)] {
            StartEffect(first), StartEffect(second);
            if (isLast && panel) panel->StartRoutine(panel->Wait2HideStat());
        });
        if (!isLast) co_await Seconds(pairDelay);
    }
}

Routine CompleteRaceAnim::Wait2HideStat() {
    co_await Seconds(holdTime);
    if (m_showStatAnim) m_showStatAnim->Owner().SetActive(false);
    if (m_hideStatAnim) {
        m_hideStatAnim->Owner().SetActive(true);
        m_hideStatAnim->Play();
    }
    // The fades last as long as the hiding clip, so the figures are gone when its end event calls
    // HideStat.
    float length = LengthOf(m_hideStatAnim);
    for (const Ref<Text>& figure : Figures()) {
        if (!figure) continue;
        // Parts that a row does not have are passed over.
        for (const char* part : {"logo", "Text_1", "Text_2"})
            if (Ref<SceneObject> found = RowOf(*figure).Find(part))
                if (Ref<Graphic> graphic = found->GetComponent<Graphic>()) Tweens::Fade(*graphic, 0, length);
        Tweens::Fade(*figure, 0, length);
    }
}

void CompleteRaceAnim::ShowResult() {
    // The panel goes first, so the figures are already hidden when the callback runs.
    if (m_statPanel) m_statPanel->SetActive(false);
    EndOf(m_type);
}
