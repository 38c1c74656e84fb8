/*
 * Moves tweens through time. Advance uses up the delay, carries time across loop ends and calls
 * ApplyNow, which lets Begin read the start once and Apply place the target; Finish does the last
 * step and the completion call. A sequence is itself a tween whose Apply advances its items, so
 * sequences can be nested. Kill only clears isAlive, so code that has called out checks that flag
 * before it goes on.
 */
#include "engine/tween/Tween.h"

#include <limits>

namespace engine {

float ApplyEase(Ease ease, float t) {
    // Four parabolas that meet at 1: at x = 1 / 2.75 the first reaches 1, and the second starts
    // there with 0.25 + 0.75.
    auto bounce = [](float x) {
        if (x < 1 / 2.75f) return 7.5625f * x * x;
        if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
        if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
        return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
    };
    float rest = 1 - t;
    switch (ease) {
        case Ease::Linear: return t;
        // Exactly 1 at the end, where the cosine of a rounded pi / 2 would leave a small error.
        case Ease::InSine: return t >= 1 ? 1 : 1 - std::cos(t * pi / 2);
        case Ease::OutSine: return t >= 1 ? 1 : std::sin(t * pi / 2);
        case Ease::InOutSine: return (1 - std::cos(t * pi)) / 2;
        case Ease::InQuad: return t * t;
        case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
        case Ease::InCubic: return t * t * t;
        case Ease::OutCubic: return 1 - rest * rest * rest;
        case Ease::InOutCubic: return t < 0.5f ? 4 * t * t * t : 1 - 4 * rest * rest * rest;
        // Overshoots before it settles: t = 0.5 gives about 1.088.
        case Ease::OutBack: return 1 - rest * rest * (2.70158f * rest - 1.70158f);
        case Ease::OutBounce: return bounce(t);
        case Ease::Default:
        case Ease::OutQuad: break;
    }
    return 1 - rest * rest;
}

Tween::Handle Tween::SetEase(Ease newEase) {
    ease = newEase;
    return shared_from_this();
}
Tween::Handle Tween::SetDelay(float seconds) {
    delay = delayLeft = std::max(seconds, 0.0f);
    return shared_from_this();
}
Tween::Handle Tween::SetLoops(int count) {
    // Any negative count becomes -1, and 0 becomes 1.
    loops = count < 0 ? -1 : std::max(count, 1);
    return shared_from_this();
}
Tween::Handle Tween::SetAutoKill(bool autoKill) {
    isAutoKilled = autoKill;
    return shared_from_this();
}
Tween::Handle Tween::SetUnscaled(bool unscaled) {
    isUnscaled = unscaled;
    return shared_from_this();
}
Tween::Handle Tween::OnComplete(Delegate<> call) {
    completed = std::move(call);
    return shared_from_this();
}

Tween::Handle Tween::Play() {
    // An ended tween stays stopped; Restart can play it because it clears loopsDone first.
    isPlaying = !HasEnded();
    return shared_from_this();
}
Tween::Handle Tween::Pause() {
    isPlaying = false;
    return shared_from_this();
}
Tween::Handle Tween::Restart() {
    if (!isAlive || HasLostTarget()) return shared_from_this();
    time = 0, loopsDone = 0, delayLeft = delay;
    Rewind();
    // `from` is not read again, so the target returns to its first start at once, even before a
    // new delay.
    if (hasBegun) Apply(0);
    return Play();
}

void Tween::Complete() { Finish(false); }
void Tween::CompleteSilently() { Finish(true); }

void Tween::Kill() { isAlive = false; }

float Tween::DurationWithLoops() const { return loops < 0 ? std::numeric_limits<float>::infinity() : duration * loops; }

void Tween::ApplyNow() {
    if (!hasBegun) Begin();
    hasBegun = true;
    Apply(time);
}

bool Tween::Advance(float seconds) {
    if (HasLostTarget()) Kill();
    if (!isAlive || !isPlaying) return isAlive;
    if (delayLeft > 0) {
        delayLeft -= seconds;
        if (delayLeft > 0) return true;
        // What is left of the step after the delay counts: 0.2 s of delay and a step of 0.5 s
        // leave 0.3 s.
        seconds = -delayLeft;
        delayLeft = 0;
    }
    time += seconds;
    // One long step may finish several loops: with a duration of 1, 3 loops and a time of 2.5, two
    // rounds end and 0.5 s remains. Each round is applied at its full length before Rewind, so
    // items at the end of a sequence still get their turn.
    while (time >= duration) {
        if (loops >= 0 && loopsDone + 1 >= loops) {
            Finish(isSilent);
            return false;
        }
        if (duration <= 0) break;  // an endless one without length only stands at its end
        float rest = time - duration;
        time = duration;
        ApplyNow();
        if (!isAlive) return false;
        ++loopsDone;
        time = rest;
        Rewind();
    }
    ApplyNow();
    return isAlive;
}

void Tween::Finish(bool silently) {
    if (HasLostTarget()) Kill();
    if (!isAlive || HasEnded()) return;
    auto self = shared_from_this();  // a completion call may drop the last handle
    isSilent = silently;
    time = duration;
    ApplyNow();
    isSilent = false;
    if (!isAlive) return;
    // Makes HasEnded true for a counted tween. An endless one only gains a round and stops through
    // isPlaying.
    loopsDone = loops < 0 ? loopsDone + 1 : loops;
    time = 0;
    isPlaying = false;
    if (isAutoKilled) Kill();
    // Called last, when the end state is set, since the call may use this tween again.
    if (!silently) completed();
}

TweenSequence::SequenceHandle TweenSequence::Add(Item item, float length) {
    duration = std::max(duration, item.start + length);
    // upper_bound puts an item behind those with the same start, so equal starts run in the order
    // they were added.
    auto at = std::upper_bound(items.begin(), items.end(), item.start,
                               [](float start, const Item& other) { return start < other.start; });
    items.insert(at, std::move(item));
    return std::static_pointer_cast<TweenSequence>(shared_from_this());
}

TweenSequence::SequenceHandle TweenSequence::Insert(float atSeconds, Handle tween) {
    if (!tween || tween.get() == this) return std::static_pointer_cast<TweenSequence>(shared_from_this());
    // Taken from Tweens first, or it would be advanced there and by the sequence as well.
    Tweens::Release(tween);
    tween->isPlaying = true;
    tween->isAutoKilled = false;  // the sequence may start again
    // An endless tween would make the sequence infinitely long, so it runs one round here.
    if (tween->loops < 0) tween->loops = 1;
    float length = tween->delay + tween->DurationWithLoops();
    return Add({.start = std::max(atSeconds, 0.0f), .tween = std::move(tween)}, length);
}

TweenSequence::SequenceHandle TweenSequence::AppendInterval(float seconds) {
    duration += std::max(seconds, 0.0f);
    return std::static_pointer_cast<TweenSequence>(shared_from_this());
}

TweenSequence::SequenceHandle TweenSequence::InsertCallback(float atSeconds, Delegate<> call) {
    return Add({.start = std::max(atSeconds, 0.0f), .call = std::move(call)}, 0);
}

void TweenSequence::Apply(float seconds) {
    // By index: a call may append to this very sequence.
    for (size_t i = 0; i < items.size() && items[i].start <= seconds && isAlive; ++i) {
        if (items[i].isDone) continue;
        if (Handle tween = items[i].tween) {
            // An item gets only the time since its last move: with a start of 1, sequence times of
            // 1.3 and 1.5 give steps of 0.3 and 0.2.
            float local = seconds - items[i].start, step = local - items[i].lastTime;
            items[i].lastTime = local;
            tween->isSilent = isSilent;
            bool goesOn = true;
            if (!Guarded("tween", [&] { goesOn = tween->Advance(step); })) goesOn = false;
            if (i < items.size()) items[i].isDone = !goesOn;
            continue;
        }
        // Marked before the call, so that a call that moves the sequence again does not repeat it.
        // The delegate is copied because appending may move the items in memory.
        items[i].isDone = true;
        auto call = items[i].call;
        if (!isSilent) call();
    }
}

void TweenSequence::Rewind() {
    // If one tween moved a value from 0 to 1 and a later one from 1 to 2, the later sets 1 and the
    // first then 0; the other way round it would stay at 1.
    for (size_t i = items.size(); i-- > 0;) {  // the last to move goes back first
        Item& item = items[i];
        item.isDone = false;
        item.lastTime = 0;
        if (item.tween && item.tween->hasBegun) item.tween->Restart();
    }
}

bool TweenSequence::Drives(const Object& object) const {
    return std::any_of(items.begin(), items.end(), [&](const Item& item) {
        return item.tween && item.tween->isAlive && item.tween->Drives(object);
    });
}

// Only the items that drive this object are killed, through nested sequences too; the sequence
// itself stays alive for the others.
void TweenSequence::KillFor(const Object& object) {
    for (Item& item : items)
        if (item.tween && item.tween->Drives(object)) item.tween->KillFor(object);
}

}  // namespace engine
