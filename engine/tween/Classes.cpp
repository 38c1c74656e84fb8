/*
 * Makes tweens known to scripts: the Describe functions list the operations under their script
 * names, and RegisterTweenClasses registers the easings and both classes. Only what is listed here
 * is described, so a new method of Tween or TweenSequence needs its own line.
 */
#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/tween/Tween.h"

namespace engine {

void Tween::Describe(ClassDescription<Tween>& about) {
    about.ForScripts();
    about.Operation("Play", &Tween::Play);
    about.Operation("Pause", &Tween::Pause);
    about.Operation("Restart", &Tween::Restart);
    about.Operation("Complete", &Tween::Complete);
    about.Operation("Kill", &Tween::Kill);
    about.Operation("SetEase", &Tween::SetEase);
    about.Operation("SetDelay", &Tween::SetDelay);
    about.Operation("SetLoops", &Tween::SetLoops);
    about.Operation("OnComplete", &Tween::OnComplete);
    about.Operation("IsPlaying", &Tween::IsPlaying);
}

void TweenSequence::Describe(ClassDescription<TweenSequence>& about) {
    // Names Tween as the base, so the sequence lists only the operations it adds.
    about.Base<Tween>();
    about.ForScripts();
    about.Operation("Append", &TweenSequence::Append);
    about.Operation("Insert", &TweenSequence::Insert);
    about.Operation("AppendInterval", &TweenSequence::AppendInterval);
    about.Operation("AppendCallback", &TweenSequence::AppendCallback);
}

void RegisterTweenClasses() {
    // Has one pair for each enumerator of Ease and must be kept in step by hand. A new easing also
    // needs a case in ApplyEase, which otherwise treats it as OutQuad.
    RegisterEnum<Ease>("Ease", {{"Default", Ease::Default},
                                {"Linear", Ease::Linear},
                                {"InSine", Ease::InSine},
                                {"OutSine", Ease::OutSine},
                                {"InOutSine", Ease::InOutSine},
                                {"InQuad", Ease::InQuad},
                                {"OutQuad", Ease::OutQuad},
                                {"InOutQuad", Ease::InOutQuad},
                                {"InCubic", Ease::InCubic},
                                {"OutCubic", Ease::OutCubic},
                                {"InOutCubic", Ease::InOutCubic},
                                {"OutBack", Ease::OutBack},
                                {"OutBounce", Ease::OutBounce}});
    // The base comes before the class that names it.
    RegisterClass<Tween>("Tween");
    RegisterClass<TweenSequence>("TweenSequence");
}

}  // namespace engine
