// Ranks, speed, laps and clock, network delay, cars close behind, countdowns.
#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/net/NetMsgService.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/TaskModule.h"
#include "game/render/EffectSettingModule.h"
#include "game/track/LevelManager.h"

using hud::Find;
using hud::Show;

namespace {
Random flicker;  ///< of last digits; the race's own numbers must not depend on who watches
}

// The check of race here covers the helpers that use it without one, such as ShowStartCountDown
// and UpdatePlayerRank; calling those from elsewhere needs the same check.
void SingleRaceView::RefreshInfo() {
    if (!race || IsNewbieRace()) return;
    ShowStartCountDown();
    UpdatePlayerRank();
    if (Time::FrameTime() > 0) {  // their last digits flicker, but not in a pause
        RefreshCarSpeedInfo();
        RefreshLapInfo();
    }
    ShowCurveGuideUI();
    RefreshTurboMarks();
}

// --- countdowns -----------------------------------------------------------------------------------------------------

void SingleRaceView::ShowStartCountDown() {
    bool isCountingDown = race->CurrentRaceStatus() == RaceStatus::eStartCountDown;
    // The flag holds whether the last call was counting down. So one more pass runs after the
    // countdown ends and hides the last number, and later calls return here.
    if (!isCountingDown && !m_hideCountdownFlag) return;
    m_hideCountdownFlag = isCountingDown;
    // Rounded up, so 2.3 s left still shows the 3, which is index 2 of the list.
    int second = isCountingDown ? int(std::ceil(race->CountDown)) : 0;
    for (size_t i = 0; i < m_FX_CountDown.size(); ++i) {
        Ref<Animator>& number = m_FX_CountDown[i];
        // Leaves alone the number that is due now and those already hidden; the others are turned
        // off.
        if (!number || int(i) == second - 1 || !number->Owner().IsActiveSelf()) continue;
        number->SetBool("isPlay", false);
        number->Owner().SetActive(false);
    }
    if (second <= 0) return;
    // A countdown longer than the list has no number to show yet, but its seconds still sound
    // below.
    Ref<Animator> number = second <= int(m_FX_CountDown.size()) ? m_FX_CountDown[second - 1] : nullptr;
    if (number && !number->Owner().IsActiveSelf()) {
        number->Owner().SetActive(true);
        number->SetBool("isPlay", true);
    }
    // This runs in each refresh, so the comparison keeps the sound to one start per second shown.
    if (second != lastCountDownSecond) OnRacePlayCountDownSfx(true);
    lastCountDownSecond = second;
}

void SingleRaceView::OnRacePlayCountDownSfx(bool bCountDown) {
    float volume = AudioSounds::AudioCommon::SoundVolume();
    if (!mSfxEventInstRaceCountDown.IsValid() || volume <= 0) return;
    // Set before the start, so that the sound begins with the right variant: 0 for a countdown
    // step, 1.1 otherwise.
    mSfxEventInstRaceCountDown.SetParameter("Round Open", bCountDown ? 0 : 1.1f);
    mSfxEventInstRaceCountDown.Start();
    mSfxEventInstRaceCountDown.SetVolume(volume);
}

void SingleRaceView::DoFadeInOutTextCallBack(float seconds, bool start) {
    constexpr float longest = 20;  // s, of the clip
    // Works on the view in sInst and does nothing without one.
    if (!sInst || !start) return;
    if (Ref<Animator>& countdown = sInst->m_FinishedCountdown) {
        countdown->Owner().SetActive(true);
        // The last argument is where in the clip to begin, as a share of its length. With 5 s left
        // it is 1 - 5 / 20 = 0.75, so the last quarter plays; 20 s or more start at the beginning.
        countdown->Play("FX_backCount", 0, 1 - std::clamp(seconds / longest, 0.0f, 1.0f));
    }
    if (sInst->race) sInst->race->isStartCountDown = true;
}

// --- ranks ----------------------------------------------------------------------------------------------------------

/// The player's own entry stands apart from those ahead and behind.
void SingleRaceView::PlaceRankEntry(int index, int rank) {
    static constexpr int normalRankYPos[maxCars] = {82, 50, 16, -16, -50, -82};
    static constexpr int playerRankGap = 6;
    // A rank outside 1 to maxCars has no row, so the entry stays where it was.
    if (index >= int(uiRankList.size()) || !uiRankList[index] || rank < 1 || rank > maxCars) return;
    float y = float(normalRankYPos[rank - 1]);
    bool isLocal = race->carList[index] == localCarScript;
    int localRank = localCarScript ? localCarScript->Rank() : 0;
    // With the player third, rank 2 goes to 50 + 6 = 56, the player stays at 16 and rank 4 goes to
    // -16 - 6 = -22.
    if (!isLocal) y += rank < localRank ? playerRankGap : -playerRankGap;
    Vector3 place = uiRankList[index]->LocalPosition();
    uiRankList[index]->SetLocalPosition({place.x, y, place.z});
}

void SingleRaceView::UpdatePlayerRank() {
    const auto* status = Status();
    if (!status || playerRankList.empty()) return;
    if (int rank = status->rank; rankImage && rank >= 1 && rank <= maxCars) {
        std::shared_ptr<Texture>& picture = rankImageList[rank - 1];
        // Loaded when a rank is first reached and then kept in the list. A failed load leaves the
        // slot empty, so the next refresh tries again.
        if (!picture) picture = Assets::Load<Texture>("ui/singlerace", "sp_singlerace_rank_" + ToText(rank));
        rankImage->SetTexture(picture);
    }
    bool isTeamMode = race->LevelMgr() && race->LevelMgr()->teamMode > TeamMode::Null;
    // The two lists may differ in length; only indices valid in both are used.
    size_t count = std::min(race->carList.size(), playerRankList.size());
    bool haveChanged = false;
    for (size_t i = 0; i < count; ++i) {
        if (!race->carList[i]) continue;
        int rank = race->carList[i]->Rank();
        // Stores the new rank and compares it with the old in one step. The |= does not cut the
        // evaluation short, so the ranks of all cars are stored even after a first change.
        haveChanged |= std::exchange(playerRankList[i], rank) != rank;
    }
    if (haveChanged) SortBehindMarks();
    for (size_t i = 0; i < count; ++i) {
        const Ref<BaseCar>& car = race->carList[i];
        if (!car) continue;
        if (haveChanged) PlaceRankEntry(int(i), playerRankList[i]);  // the gap around the player's moves others, too
        if (i >= uiRankList.size() || !uiRankList[i]) continue;
        SceneObject& entry = uiRankList[i]->Owner();
        // Refreshed each time, not just on a change of rank, as a car can drop out or finish
        // without losing its place.
        Show(Find(entry, "Player/imgOffLine"), car->IsCarOffLine());
        Show(Find(entry, "Player/Finish"), car->IsCarMatchOver());
        if (!isTeamMode || car->RankScore() <= 0) continue;
        if (auto score = Find<Text>(entry, "Player/textScore")) {
            score->SetText(ToText(car->RankScore()) + "s");
            Show(score, true);
        }
    }
}

// --- speed ----------------------------------------------------------------------------------------------------------

void SingleRaceView::RefreshCarSpeedInfo() {
    static constexpr float float_speedmileSize = 1.62f;  ///< km/h that are shown as one mile per hour
    if (!carDynac || !txtSpeed) return;
    float speed = carDynac->CarSpeedKMH();
    if (displayMapSpeed) speed = GetScaleSpeed(speed);
    // 123.7 becomes a value from 123 to 123.899, which at one decimal reads 123.9 at most and
    // never jumps to 124.0. A standing car shows a steady 0.
    if (speed > 0) speed = std::floor(speed) + flicker.Range(0.0f, 0.899f);  // the tenths run like a real meter's
    // Spares the text update while the car stands; curSpeed holds the km/h value after the
    // flicker, before any change to miles.
    if (speed == curSpeed) return;
    bool isInMiles = Preferences::GetInt("DEFAULT_LENSBG") != 0;
    txtSpeed->SetText(Fixed(isInMiles ? speed / float_speedmileSize : speed, 1));
    if (txtSpeedUnit) txtSpeedUnit->SetText(isInMiles ? "MPH" : "KM/H");
    curSpeed = speed;
}

// Fills in the shown speed at the end of each stretch, which MapSpeed reads, so it has to run
// before the conversions and again after a change of the table. With ends at 100 and 200 and
// factors of 1.5 and 2, the results are 150 and 150 + 100 * 2 = 350. The stretches must be in
// rising order.
void SingleRaceView::PreCalSpeedMapping() {
    float lastReal = 0, lastScale = 0;
    for (SpeedMapPair& pair : speedMappingLst) {
        pair.scaleSpeed = lastScale + (pair.realSpeed - lastReal) * pair.scaleFactor;
        lastReal = pair.realSpeed, lastScale = pair.scaleSpeed;
    }
}

namespace {
/// Maps along the stretch of the table that holds `value`; the last one goes on beyond its end. A stretch begins one
/// shown km/h above the end of the one before.
float MapSpeed(const std::vector<SpeedMapPair>& table, float value, bool isToShown) {
    if (table.empty()) return value;
    // Stretches are searched by the end that is in the same unit as the value, which lets one
    // function serve both directions.
    auto from = [&](const SpeedMapPair& pair) { return isToShown ? pair.realSpeed : pair.scaleSpeed; };
    size_t i = 0;
    while (i + 1 < table.size() && value > from(table[i])) ++i;
    // With ends 100 to 150 and 200 to 350, a real 150 lies in the second stretch: 151 + 199 * 50 /
    // 100 = 250.5. The way back gives 100 + 100 * 99.5 / 199 = 150 again, because both directions
    // use the same bounds.
    float lowReal = i > 0 ? table[i - 1].realSpeed : 0, lowScale = i > 0 ? table[i - 1].scaleSpeed + 1 : 0;
    float real = table[i].realSpeed - lowReal, scale = table[i].scaleSpeed - lowScale;
    // A stretch without length would divide by zero, so the value comes back unchanged.
    if (isToShown) return real != 0 ? lowScale + scale * (value - lowReal) / real : value;
    return scale != 0 ? lowReal + real * (value - lowScale) / scale : value;
}
}  // namespace

float SingleRaceView::GetScaleSpeed(float realSpeed) const { return MapSpeed(speedMappingLst, realSpeed, true); }
float SingleRaceView::GetRealSpeed(float scaleSpeed) const { return MapSpeed(speedMappingLst, scaleSpeed, false); }

// --- laps and clock -------------------------------------------------------------------------------------------------

void SingleRaceView::RefreshLapInfo() {
    static const std::string str_bestLapNuN = "--:--:--";
    const auto* status = Status();
    if (!status) return;
    if (status->lapCount != tempLap) {
        tempLap = status->lapCount;
        if (txtLap) txtLap->SetText(ToText(tempLap));
    }
    if (txtBestLap) {
        bool hasChanged = status->bestLapTime != tempBestLap;
        tempBestLap = status->bestLapTime;
        // Until a lap is complete there is no best time to show, so dashes stand in for it.
        if (hasChanged) txtBestLap->SetText(status->lapCount < 1 ? str_bestLapNuN : GetTimeString(tempBestLap));
        else if (!status->active) txtBestLap->SetText(str_bestLapNuN);
    }
    float time = status->raceTime;
    // Zero is left alone, so the clock does not flicker before it runs. The addition is for show
    // and is not written back to the status.
    if (time > 0) time += flicker.Range(0.01f, 0.0899f);  // the last digit moves in every refresh
    if (txtCurrentLap) txtCurrentLap->SetText(GetTimeString(time));
}

std::string SingleRaceView::GetTimeString(float second) {
    // Whole milliseconds, so 1.5 s becomes 1500. A negative time is raised to 0 first, since
    // converting it to an unsigned number would not be defined.
    return TaskModule::ResultTime(uint32_t(std::max(second, 0.0f) * 1000));
}

// --- turbo ----------------------------------------------------------------------------------------------------------

void SingleRaceView::RefreshTurboMarks() {
    if (!localCarScript || !localCarScript->IsTurboEnable()) return;
    // One of the two sets shows at a time; a turbo that is already running counts as not usable.
    bool canUse = !localCarScript->IsTurboActive() && localCarScript->CanTurboUse();
    for (auto& mark : trnBtnTurboOnActive) Show(mark, canUse);
    for (auto& mark : trnBtnTurboOnDisable) Show(mark, !canUse);
}

// --- network --------------------------------------------------------------------------------------------------------

std::string SingleRaceView::ms2secTime(uint32_t msTime) { return msTime >= 1000 ? "999ms" : ToText(msTime) + "ms"; }

void SingleRaceView::UpdateSocketDelay(bool bForce) {
    static const Color delayColors[] = {
        {0, 0.92941177f, 0.28235295f, 1}, {1, 0.7764706f, 0, 1}, {0.91764706f, 0.023529412f, 0.023529412f, 1}};
    if (!GameConfig::Instance()->UseNetWork) return;  // without servers there is nothing to tell
    uint32_t delay = NetMsgService::instance()->PingDelay();
    int level = delay <= 99 ? 0 : delay <= 199 ? 1 : 2;
    int reachability = m_networkReachAbility;
    // The system is asked about once a second of real time, or at once when forced; between those
    // calls the last answer is used.
    if (bForce || Time::RealTime() >= nextReachabilityCheck) {  // asks the system, which takes its time
        reachability = int(DeviceReadings::Current().Reachability());
        nextReachabilityCheck = Time::RealTime() + 1;
    }
    if (reachability != m_networkReachAbility) {
        m_networkReachAbility = reachability;
        Show(txtSocketDelay, reachability != 0);
    }
    // Makes the picture index below come out as 0 and gives the text the first colour.
    if (reachability == 0) level = 0;  // the last delay says nothing any more
    // uSocketDelay still holds the delay of the last call here; it is updated only after this
    // comparison.
    if (txtSocketDelay && (delay != uSocketDelay || bForce)) {
        txtSocketDelay->SetColor(delayColors[level]);
        txtSocketDelay->SetText(ms2secTime(delay));
    }
    uSocketDelay = delay;
    // The squares 0, 1 and 4 are where each kind of connection begins. Reachability 1 at level 2
    // gives 3, and reachability 2 at level 1 gives 5.
    size_t picture = size_t(reachability * reachability + level);  // 0 .. 2 none, 1 .. 3 carrier, 4 .. 6 local network
    if (imgSignal && picture < m_netDelaySprites.size()) imgSignal->SetSprite(m_netDelaySprites[picture]);
}

// --- cars close behind ----------------------------------------------------------------------------------------------

/// Of two that lie over each other, the nearer car's is on top.
void SingleRaceView::SortBehindMarks() {
    // The marks are stacked downwards from just below imgBackCarDist: if that is at 8, the first
    // car in rankCarList gets 7 and the next 6. The result depends on the order of that list.
    int place = imgBackCarDist ? imgBackCarDist->Place().SiblingIndex() : 0;
    for (const Ref<BaseCar>& car : race->rankCarList) {
        bool hasMark = car && car->RaceIndex >= 0 && car->RaceIndex < maxCars;
        if (hasMark && carRankUIList[car->RaceIndex].rectTrans)
            carRankUIList[car->RaceIndex].rectTrans->SetSiblingIndex(--place);
    }
}

void SingleRaceView::UpdateBehindMarks() {
    static constexpr float roadWidth = 40;  ///< m to each side that the screen's width stands for
    const auto* status = Status();
    if (!race || !imgBackCarDist || !status || !status->active) return;
    // With the rear-view mirror on, the marks are not updated at all.
    if (EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eRearviewMirror)) return;
    race->GetBehindCars(behindCars);
    for (size_t i = 0; i < carRankUIList.size(); ++i) {
        bool isBehind = std::any_of(behindCars.begin(), behindCars.end(),
                                    [&](auto& car) { return car && car->RaceIndex == int(i); });
        // Only hides; whether the mark of a car in the list appears is decided in the loop below.
        if (!isBehind) Show(carRankUIList[i].rectTrans, false);
    }
    float width = Owner().Rect().Size().x;
    for (const Ref<BaseCar>& car : behindCars) {
        if (!car || car->RaceIndex < 0 || car->RaceIndex >= maxCars) continue;
        SDistInfo& mark = carRankUIList[car->RaceIndex];
        if (!mark.rectTrans) continue;
        // Measured in the local car's own frame, so the marks shift when that car turns, even if
        // the other one does not move.
        float side = localCarScript->Place().PointToLocal(car->Place().Position()).x;
        // Half the width is straight behind. At a width of 1600, a car 20 m to the side lies at
        // 800 + 1600 * 20 / 160 = 1000.
        mark.rectTrans->SetAnchoredPosition({width / 2 + width * side / (4 * roadWidth), mark.rectTrans->Size().y / 2});
        if (!car->GetLapCollector()) continue;
        // The difference in distance driven, not the straight line between the cars.
        float gap = status->curDrivingDist - car->GetLapCollector()->matchStatus.curDrivingDist;
        if (!(gap > 5 && gap <= 200)) continue;
        // Fades in steps with the gap: 50 m is still fully opaque, 120 m gives 0.5 and 200 m gives
        // 0.25.
        float alpha = gap <= 50 ? 1 : gap <= 100 ? 0.75f : gap <= 150 ? 0.5f : 0.25f;
        if (mark.img) mark.img->SetAlpha(alpha);
        if (mark.txt) {
            mark.txt->SetAlpha(alpha);
            mark.txt->SetText(ToText(car->Rank()));
        }
        Show(mark.rectTrans, true);
    }
}
