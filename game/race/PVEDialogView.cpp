/*
 * Shows one dialogue line at a time, letter by letter, in the panel of the speaker's side.
 * PVEDialogModule::ParseDialog sets text, sound, side and skip rule, then StartType lets OnFrame
 * reveal letters by elapsed real time. FinishType opens the line for a click and starts the
 * countdown; whichever comes first clears m_canContinue and asks the module for the next row.
 * m_canType and m_canContinue thus mark the two phases of a line.
 */
#include "game/race/PVEDialogView.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/core/AudioCommon.h"
#include "game/player/PlayerInfo.h"
#include "game/race/PVEDialogModule.h"
#include "game/ui/UIManager.h"
#include "messages/goods.pb.h"

namespace {

constexpr float secondsPerCharacter = 0.1f;
constexpr int leftSide = 1;
constexpr uint32_t otherSex = 1;
enum IgnoreRule { neverIgnore = 1, alwaysIgnore = 2, ignoreWhenWon = 3 };

template <class T>
void Show(const Ref<T>& part, bool isShown) {
    if (part) part->Owner().SetActive(isShown);
}
void Show(const Ref<SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}

}  // namespace

void PVEDialogView::Describe(ClassDescription<PVEDialogView>& about) {
#define FIELD(name) about.Field(#name, &PVEDialogView::name)
    FIELD(m_textLeft), FIELD(m_textRight), FIELD(m_continueLeft), FIELD(m_continueRight);
    FIELD(m_panelLeft), FIELD(m_charLeft), FIELD(m_panelRight), FIELD(m_charRight), FIELD(m_ignore);
#undef FIELD
    about.Operation("ContinueClick", &PVEDialogView::ContinueClick);
    about.Operation("Ignore", &PVEDialogView::Ignore);
}

// --- a line ---------------------------------------------------------------------------------------------------------

void PVEDialogView::SetTypeText(const std::string& s) {
    m_richEffHandler.emplace(s);
    m_contentLength = m_richEffHandler->GetContentLength();
    // Typing time grows with length: 25 letters take 2.5 s.
    m_typeTime = secondsPerCharacter * float(m_contentLength);
}

void PVEDialogView::SetTypeSound(const std::string& typeSound) {
    m_AudioEventType.Release();
    m_AudioEventType = AudioSounds::AudioCommon::IsValidEvent(typeSound) ? Audio::Create(typeSound) : SoundInstance();
    m_AudioEventType.AttachTo(Owner());
}

void PVEDialogView::SetDialogChar(int charPos, const std::string& charTexture, const std::string& charTexture2) {
    bool isLeft = charPos == leftSide;
    Show(m_panelLeft, isLeft);
    Show(m_panelRight, !isLeft);
    m_curText = isLeft ? m_textLeft : m_textRight;
    m_curContinue = isLeft ? m_continueLeft : m_continueRight;
    // The prompt stays hidden until FinishType, so it doesn't invite a click that ContinueClick
    // would drop.
    Show(m_curContinue, false);
    const Ref<SceneObject>& portrait = isLeft ? m_charLeft : m_charRight;
    bool isOther = PlayerInfo::GetPersonPropValue(ClientMessage::EN_PERSON_PROP_SEX) == otherSex;
    UIManager::SetUIImage(portrait.Get(), "ui/dialog", isOther ? charTexture2 : charTexture);
}

void PVEDialogView::SetIgnore(int canIgnore) {
    // A value outside IgnoreRule matches no branch, and the previous line's m_canIgnore stays in
    // force.
    if (canIgnore == neverIgnore) m_canIgnore = false;
    else if (canIgnore == alwaysIgnore) m_canIgnore = true;
    else if (canIgnore == ignoreWhenWon) m_canIgnore = m_finishStage;
    Show(m_ignore, m_canIgnore);
}

void PVEDialogView::StartType() {
    // A countdown left running from the line before would call ParseDialog in the middle of this
    // one.
    m_coCountdown.Stop();
    m_canContinue = false;
    m_startTypeTime = Time::RealTime();
    m_canType = true;
    float volume = AudioSounds::AudioCommon::SoundVolume();
    // Typing is already under way here; without volume it just runs silently.
    if (volume <= 0) return;
    m_AudioEventType.Start();
    m_AudioEventType.SetVolume(volume);
}

void PVEDialogView::OnFrame() {
    if (!m_canType || !m_richEffHandler) return;
    // A line without letters has no typing time; its share is set to 1 to avoid dividing by zero,
    // and it finishes in this frame. Otherwise 1.25 s into a 2.5 s line of 25 letters gives 0.5,
    // and 12 letters show.
    double share = m_typeTime > 0 ? std::min((Time::RealTime() - m_startTypeTime) / m_typeTime, 1.0) : 1;
    int typed = int(share * m_contentLength);
    if (m_curText) m_curText->SetText(m_richEffHandler->FirstLetters(typed));
    if (typed >= m_contentLength) FinishType();
}

void PVEDialogView::StopTyping() {
    m_canType = false;
    m_AudioEventType.StopAtOnce();
}

void PVEDialogView::FinishType() {
    StopTyping();
    m_canContinue = true;
    Show(m_curContinue, true);
    ShowSeconds();
    m_coCountdown = StartRoutine(__Countdown());
}

void PVEDialogView::ShowSeconds() {
    if (m_curContinue) m_curContinue->SetText("点击继续(" + ToText(m_countdownSeconds) + ")");
}

Routine PVEDialogView::__Countdown() {
    // With 3 seconds the prompt, already showing 3, counts 2, 1, 0 and the next row follows. A
    // value below 1 moves on without waiting.
    for (; m_countdownSeconds >= 1; ShowSeconds()) {
        co_await Seconds(1);
        --m_countdownSeconds;
    }
    m_canContinue = false;
    PVEDialogModule::instance()->ParseDialog();
}

// --- clicks ---------------------------------------------------------------------------------------------------------

void PVEDialogView::ContinueClick() {
    // Taking the flag makes a double click advance by a single line, and a click during typing
    // does nothing.
    if (!std::exchange(m_canContinue, false)) return;
    Show(m_curContinue, false);
    m_coCountdown.Stop();
    PVEDialogModule::instance()->ParseDialog();
}

void PVEDialogView::Ignore() { PVEDialogModule::instance()->Finish(); }
