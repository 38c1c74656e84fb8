// Values that move by themselves:
//
//     Tweens::Scale(panel.Place(), 1, 0.3f)->OnComplete(Delegate<>(this, &Panel::Ready));
//     Tweens::LocalMove(camera.Place(), pose, 0.5f)->SetEase(Ease::InSine)->Pause();   // until Play or PlayAll
//
// A tween runs from the value it finds at its first step. It ends silently with its target.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Delegate.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class Camera;
class CanvasGroup;
class Graphic;
class RectTransform;
class ScrollView;
class Transform;
template <class>
class ClassDescription;

enum class Ease {
    Default,
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    OutBack,
    OutBounce,
};
float ApplyEase(Ease ease, float t);  ///< 0 at 0 and 1 at 1; the default is OutQuad

class Tween : public std::enable_shared_from_this<Tween> {
public:
    using Handle = std::shared_ptr<Tween>;
    static void Describe(ClassDescription<Tween>& about);
    virtual ~Tween() = default;

    // choices, to be made before it runs
    Handle SetEase(Ease newEase);
    Handle SetDelay(float seconds);
    Handle SetLoops(int count);          ///< each starts from the beginning; -1 has no end
    Handle SetAutoKill(bool autoKill);   ///< off: it can be played again after its end
    Handle SetUnscaled(bool unscaled);   ///< runs on real time, whatever the time scale
    Handle OnComplete(Delegate<> call);  ///< replaces the one before

    // running
    Handle Play();
    Handle Pause();
    Handle Restart();         ///< from the beginning, delay included
    void Complete();          ///< jumps to its end and calls OnComplete; an endless one to the end of this round
    void CompleteSilently();  ///< the same, without any call
    void Kill();              ///< stays where it is; nothing is called

    bool IsAlive() const { return isAlive; }  ///< running, paused or ended without auto-kill
    bool IsPlaying() const { return isAlive && isPlaying; }
    bool HasEnded() const { return loops >= 0 && loopsDone >= loops; }
    float Elapsed() const { return loopsDone * duration + time; }  ///< s, finished loops included, delay not
    float Duration() const { return duration; }                    ///< s of one loop
    float DurationWithLoops() const;                               ///< infinite for an endless one

protected:
    friend class Tweens;
    friend class TweenSequence;

    virtual void Begin() {}                 ///< at the first step: reads where the target stands
    virtual void Apply(float seconds) = 0;  ///< puts the target where it stands at this time of a loop
    virtual void Rewind() {}                ///< a new loop begins
    virtual bool Drives(const Object& object) const { return hasTarget && target == Ref<Object>(&object); }
    virtual void KillFor(const Object& /*object*/) { Kill(); }  ///< a sequence goes on with its other targets

    /// True as long as there is more to come; `seconds` are those since the last call.
    bool Advance(float seconds);
    void ApplyNow();
    void Finish(bool isSilent);
    bool HasLostTarget() const { return hasTarget && !target; }

    Ref<Object> target;
    bool hasTarget = false, isAlive = true, isPlaying = true, isAutoKilled = true, isUnscaled = false;
    bool hasBegun = false, isSilent = false;
    Ease ease = Ease::Default;
    int loops = 1, loopsDone = 0;
    float duration = 0, delay = 0, delayLeft = 0, time = 0;
    Delegate<> completed;
};

/// Tweens, pauses and calls on one time line. A tween put in belongs to the sequence from then on.
class TweenSequence final : public Tween {
public:
    using SequenceHandle = std::shared_ptr<TweenSequence>;
    static void Describe(ClassDescription<TweenSequence>& about);

    SequenceHandle Append(Handle tween) { return Insert(duration, std::move(tween)); }
    SequenceHandle Insert(float atSeconds, Handle tween);
    SequenceHandle AppendInterval(float seconds);
    SequenceHandle AppendCallback(Delegate<> call) { return InsertCallback(duration, std::move(call)); }
    SequenceHandle InsertCallback(float atSeconds, Delegate<> call);

private:
    struct Item {
        float start = 0;
        Handle tween;  ///< or
        Delegate<> call;
        float lastTime = 0;
        bool isDone = false;
    };
    SequenceHandle Add(Item item, float length);
    void Apply(float seconds) override;
    void Rewind() override;
    bool Drives(const Object& object) const override;
    void KillFor(const Object& object) override;

    std::vector<Item> items;  ///< by start time
};

/// Makes tweens, all running at once unless paused, and finds them by their target.
class Tweens {
public:
    // places
    static Tween::Handle Move(Transform& place, Vector3 to, float seconds);  ///< in the world
    static Tween::Handle LocalMove(Transform& place, Vector3 to, float seconds);
    static Tween::Handle LocalMoveX(Transform& place, float to, float seconds);
    static Tween::Handle Rotate(Transform& place, Vector3 toEulerAngles, float seconds);  ///< each angle the short way
    static Tween::Handle LocalRotate(Transform& place, Vector3 toEulerAngles, float seconds);
    static Tween::Handle Scale(Transform& place, Vector3 to, float seconds);
    static Tween::Handle Scale(Transform& place, float to, float seconds) {
        return Scale(place, Vector3{to, to, to}, seconds);
    }
    static Tween::Handle AnchoredMove(RectTransform& rect, Vector2 to, float seconds);
    static Tween::Handle AnchoredMove3D(RectTransform& rect, Vector3 to, float seconds);

    // looks
    static Tween::Handle Fade(Graphic& graphic, float toAlpha, float seconds);  ///< images, raw images, texts
    static Tween::Handle Fade(CanvasGroup& group, float toAlpha, float seconds);
    static Tween::Handle Tint(Graphic& graphic, Color to, float seconds);
    static Tween::Handle FieldOfView(Camera& camera, float toDegrees, float seconds);
    static Tween::Handle Scroll(ScrollView& view, Vector2 toNormalizedPosition, float seconds);

    /// Any number; `target` may be null, else the tween ends with it and is found by it.
    static Tween::Handle Number(float from, float to, float seconds, std::function<void(float)> set,
                                Object* target = nullptr);
    static std::shared_ptr<TweenSequence> Sequence();

    // by target: the object that the making call was given
    static bool IsTweening(const Object& target);  ///< any live one, playing or paused
    static void Kill(const Object& target);        ///< without completing
    static void Complete(const Object& target);
    static void CompleteSilently(const Object& target);
    static void PlayAll();  ///< every paused tween of the program

    // for the frame loop
    static void Advance();
    static void Stop();
    static size_t Count();

private:
    friend class TweenSequence;
    template <class T, class Target>
    static Tween::Handle Make(Target& target, T (*get)(Target&), void (*set)(Target&, T), T to, float seconds);
    static Tween::Handle Add(Tween::Handle tween, Object* target, float seconds);
    static void Release(const Tween::Handle& tween);  ///< a sequence moves it from now on
};

}  // namespace engine
