// Driving combos: a word with stars when one begins, then its value as it grows, then what it came to.
#include "engine/animation/AnimationPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/render/Texture.h"
#include "engine/tween/Tween.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/core/SceneHost.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/hud/SingleRaceViewParts.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

using hud::Find;
using hud::Show;

// Runs combo feedback in three stages: a start effect with a word picture and stars, a continuing
// effect that carries the value, and an end effect. InitOperateFeedbackValue has to find the scene
// objects first; without the start and continue effects ShowOperateFeedback does nothing. Each
// ShowOperateFeedback restarts one timer routine, and the combo counts as over when that timer
// runs out without a further call. ShowTextFeedback is independent of this and only drives a line
// of text with its own tween.
struct SingleRaceView::Combos {
    explicit Combos(SingleRaceView& view) : view(view) {}
    // The routine runs on SceneHost and uses this object's members after its wait, so it has to be
    // stopped before they are destroyed.
    ~Combos() { hideOperateFeedbackCoroutine.Stop(); }

    void InitOperateFeedbackValue();
    void ShowOperateFeedback(std::string name, std::string value, bool resetAni, int lv);
    Routine HideOperateFeedback(float time);
    void ForgetOperateFeedback();
    void ShowTextFeedback(std::string words, bool resetAni);

    SingleRaceView& view;
    Ref<Text> txtOperateFeedback;  ///< authored
    Ref<Text> txtOeprateFeedbackValue, txtOperateEndFeedbackValue;
    Ref<SceneObject> fxStartObj, fxEndObj, fxContinueObj;
    std::array<Ref<SceneObject>, 3> fxStarObjs;
    Ref<AnimationPlayer> starAni, startAni;
    Ref<RawImage> feedbackWord;
    // Keyed by the row's m_assetName; holds only pictures that did load.
    std::map<std::string, std::shared_ptr<Texture>> feedbackWordTextures;
    RoutineHandle hideOperateFeedbackCoroutine;
    std::shared_ptr<Tween> operateFeedbackTween;
};

void SingleRaceView::DescribeCombos(ClassDescription<SingleRaceView>& about) {
    // The property reaches through the view's combos pointer, so MakeCombos must have run before
    // it is read or set.
    PartField(about, "txtOperateFeedback", &SingleRaceView::combos, &Combos::txtOperateFeedback);
}

// The part keeps a reference to the view and must not outlive it. The forwarding methods below use
// combos without a check, so this comes first.
void SingleRaceView::MakeCombos() { combos = std::make_shared<Combos>(*this); }
void SingleRaceView::InitOperateFeedbackValue() { combos->InitOperateFeedbackValue(); }
void SingleRaceView::ForgetOperateFeedback() { combos->ForgetOperateFeedback(); }
void SingleRaceView::ShowTextFeedback(std::string words, bool resetAni) {
    combos->ShowTextFeedback(std::move(words), resetAni);
}
void SingleRaceView::ShowOperateFeedback(std::string name, std::string value, bool resetAni, int lv) {
    combos->ShowOperateFeedback(std::move(name), std::move(value), resetAni, lv);
}

void SingleRaceView::Combos::InitOperateFeedbackValue() {
    fxStartObj = Find(view.Owner(), "fx_danju_teshubiaoxian_star");
    startAni = fxStartObj ? fxStartObj->GetComponent<AnimationPlayer>() : nullptr;
    feedbackWord = fxStartObj ? Find<RawImage>(*fxStartObj, "fx_danju_ziti") : nullptr;
    fxEndObj = Find(view.Owner(), "fx_danju_teshubiaoxian_end");
    txtOperateEndFeedbackValue = fxEndObj ? Find<Text>(*fxEndObj, "TextValue") : nullptr;
    fxContinueObj = Find(view.Owner(), "fx_danju_teshubiaoxian_continue");
    txtOeprateFeedbackValue = fxContinueObj ? Find<Text>(*fxContinueObj, "TextValue") : nullptr;
    if (Ref<SceneObject> stars = Find(view.Owner(), "fx_UI_star")) {
        starAni = stars->GetComponent<AnimationPlayer>();
        fxStarObjs = {Find(*stars, "fx_UI_star_01"), Find(*stars, "fx_UI_star_2ke"), Find(*stars, "fx_UI_star_3ke")};
    }
    for (const Ref<SceneObject>& object :
         {fxStartObj, fxEndObj, fxContinueObj, fxStarObjs[0], fxStarObjs[1], fxStarObjs[2]})
        Show(object, false);
    for (const Ref<Text>& text : {txtOeprateFeedbackValue, txtOperateEndFeedbackValue})
        if (text) text->SetText("");

    for (auto& [id, row] : ExcelData::Instance()->operateFeedbackDataDic) {
        const std::string& word = row.m_assetName;
        // Several rows may share a word, and a second call finds the words of the first, so each
        // picture that loaded is loaded once.
        if (word.empty() || feedbackWordTextures.count(word)) continue;
        if (auto picture = Assets::Load<Texture>("ui/singlerace", "fx_singleRace_of_" + word))
            feedbackWordTextures[word] = picture;
    }
}

void SingleRaceView::Combos::ShowOperateFeedback(std::string name, std::string value, bool resetAni, int lv) {
    if (view.IsNewbieRace() || !fxStartObj || !fxContinueObj) return;
    // A new combo may begin while the end effect of the last one is still showing.
    Show(fxEndObj, false);
    if (resetAni) {
        Show(fxStartObj, true);
        if (startAni) startAni->Play("fx_danju_teshubiaoxian_star");
        Show(fxContinueObj, false);
        auto word = feedbackWordTextures.find(name);
        if (feedbackWord && word != feedbackWordTextures.end()) feedbackWord->SetTexture(word->second);
        // At most one star object shows: lv 2 turns on index 1, while lv 0 or 4 turns on none.
        for (int i = 0; i < int(fxStarObjs.size()); ++i) Show(fxStarObjs[i], i + 1 == lv);
        if (starAni) starAni->Play("fx_UI_star");
    } else if (!startAni || !startAni->IsPlaying()) {
        // While the start animation still plays, an update changes only the texts and the timer;
        // the first update after it has ended swaps the effects.
        Show(fxContinueObj, true);
        Show(fxStartObj, false);
    }
    // The end effect's text gets the value now, so that it already holds the last one when the
    // routine shows it.
    for (const Ref<Text>& text : {txtOeprateFeedbackValue, txtOperateEndFeedbackValue})
        if (text) text->SetText(value);
    // Without this an earlier timer would end a combo that is still growing. Begun at 0 s and
    // updated at 0.8 s, it ends at 1.8 s, not at 1.5 s.
    hideOperateFeedbackCoroutine.Stop();
    hideOperateFeedbackCoroutine = SceneHost::Instance()->StartRoutine(HideOperateFeedback(resetAni ? 1.5f : 1));
}

/// Outlives the scene; the view stops it when it goes.
Routine SingleRaceView::Combos::HideOperateFeedback(float time) {
    co_await Seconds(time);
    Show(fxStartObj, false);
    Show(fxContinueObj, false);
    // Stays on until the next ShowOperateFeedback or ForgetOperateFeedback hides it.
    Show(fxEndObj, true);
    for (auto& star : fxStarObjs) Show(star, false);
}

void SingleRaceView::Combos::ForgetOperateFeedback() {
    // Stopped before the hiding, as a routine still waiting would later turn the end effect on
    // again.
    hideOperateFeedbackCoroutine.Stop();
    for (auto& object : {fxStartObj, fxContinueObj, fxEndObj}) Show(object, false);
    for (auto& star : fxStarObjs) Show(star, false);
}

void SingleRaceView::Combos::ShowTextFeedback(std::string words, bool resetAni) {
    if (!txtOperateFeedback) return;
    // The earlier tween is finished first, so that two never scale the same text at once.
    if (auto tween = std::exchange(operateFeedbackTween, nullptr)) tween->Complete();
    Show(txtOperateFeedback, true);
    if (resetAni) {
        txtOperateFeedback->SetAlpha(1);
        // Set before the tween is made, which then brings the text from 1.2 back to 1.
        txtOperateFeedback->Place().SetLocalScale({1.2f, 1.2f, 1.2f});
        operateFeedbackTween = Tweens::Scale(txtOperateFeedback->Place(), 1, 1);
    }
    txtOperateFeedback->SetText(std::move(words));
}
