/*
 * Runs coroutines on behalf of components. Each run holds a stack of coroutine frames and resumes
 * the innermost: awaiting a child routine pushes its frame, and the child's end pops it and
 * continues the parent. Other awaits record in the run what it waits for, and ResumeDue or
 * ResumeEndOfFrame later decides by that record whether to step it. Ended runs are only marked as
 * done; ResumeDue sweeps them out of the shared list.
 */
#include "engine/scene/Routine.h"

#include "engine/base/Log.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {
/// In order of starting. Runs that start while others resume are appended and wait for their next frame.
std::vector<std::shared_ptr<RoutineRun>> runs;
}  // namespace

void RoutineHandle::Describe(ClassDescription<RoutineHandle>& about) {
    about.ForScripts();
    about.Operation("IsRunning", &RoutineHandle::IsRunning);
    about.Operation("Stop", &RoutineHandle::Stop);
}

RoutineHandle RoutineRun::Start(Component& host, Routine routine) {
    if (!routine) return {};
    if (!host.Owner().IsActive()) {
        Log::Error("a routine cannot start on the inactive object " + host.Owner().Name());
        return {};
    }
    auto run = std::make_shared<RoutineRun>();
    run->host = &host;
    // The run owns the frame from here on; the exchange leaves the routine without a handle.
    run->frames.push_back(std::exchange(routine.handle, {}));
    run->frames.back().promise().run = run.get();
    // Listed before the first step, so that StopAllOf finds the run even from inside that step.
    runs.push_back(run);
    run->Step();
    return RoutineHandle(run);
}

RoutineRun::~RoutineRun() {
    while (!frames.empty()) {
        frames.back().destroy();
        frames.pop_back();
    }
}

void RoutineRun::StopAllOf(const Component& host) {
    // Collected first, because Stop can step followers, and these may start routines that grow the
    // list during the walk.
    std::vector<std::shared_ptr<RoutineRun>> hosted;
    for (auto& run : runs)
        if (!run->isDone && run->host.Get() == &host) hosted.push_back(run);
    for (auto& run : hosted) run->Stop();
}

void RoutineRun::ResumeDue() {
    size_t count = runs.size();
    bool hasEnded = false;
    for (size_t i = 0; i < count; ++i) {
        RoutineRun& run = *runs[i];
        if (!run.isDone && run.IsDue()) {
            auto keep = runs[i];  // the step may end the run or add others
            keep->Step();
        }
        // Also notices runs that were stopped elsewhere since the last sweep.
        hasEnded |= runs[i]->isDone;
    }
    if (hasEnded) std::erase_if(runs, [](const auto& run) { return run->isDone; });
}

void RoutineRun::ResumeEndOfFrame() {
    // A copy, since a step may append to runs and move its storage.
    auto current = runs;
    for (auto& run : current)
        if (!run->isDone && run->wait == Wait::EndOfFrame) run->Step();
}

void RoutineRun::StopEverything() {
    auto current = std::exchange(runs, {});
    for (auto& run : current) run->Stop();
}

RoutineRun::Suspension RoutineRun::WaitFor(Wait kind) {
    wait = kind;
    waitingSince = Time::FrameCount();
    return {this};
}

bool RoutineRun::IsDue() {
    if (!host) {
        Stop();
        return false;
    }
    // Here no wait ends in the frame it began, not even one of zero seconds. Finish and
    // ResumeEndOfFrame step a run directly and so pass by this check.
    if (waitingSince == Time::FrameCount()) return false;
    switch (wait) {
        case Wait::Frame: return true;
        case Wait::EndOfFrame: return false;
        case Wait::Time: return Time::GameTime() >= resumeTime;
        case Wait::OtherRun: return other->isDone;
        case Wait::Condition: {
            bool isMet = true;  // a condition that fails ends the wait, not the program
            Guarded("condition of a routine", [&] { isMet = condition(); });
            return isMet;
        }
        case Wait::Object: {
            // False at first, so that an object that throws, like a missing one, ends the wait.
            bool keepWaiting = false;
            Guarded("wait object of a routine", [&] { keepWaiting = object && object->KeepWaiting(); });
            return !keepWaiting;
        }
    }
    return true;
}

void RoutineRun::Step() {
    isInside = true;
    // The old wait is cleared before resuming, because the resumed code records its next one in
    // the same fields.
    condition = nullptr;
    object.reset();
    other.reset();
    frames.back().resume();
    isInside = false;
    // The front frame is the outermost, so the run is over once that one is done.
    if (isStopped || frames.empty() || frames.front().done()) Finish();
}

void RoutineRun::Stop() {
    if (isDone) return;
    isStopped = true;
    // During its own step the run is only marked: its frames are still executing and cannot be
    // destroyed until resume returns to Step, which then finishes it.
    if (!isInside) Finish();
}

void RoutineRun::Finish() {
    // A follower stepped below resets its pointer to this run, which may be the last one.
    auto keep = shared_from_this();
    isDone = true;
    // An error is reported only if the run ended by itself; after a Stop it is dropped.
    if (error && !isStopped) {
        Guarded("routine", [&] { std::rethrow_exception(std::exchange(error, nullptr)); });
    }
    while (!frames.empty()) {  // innermost first, as their stack would unwind
        auto frame = frames.back();
        frames.pop_back();
        frame.destroy();
    }
    auto waiting = std::move(followers);
    for (auto& follower : waiting) {
        auto run = follower.lock();
        // Followers go on at once, unless they have ended, are in the middle of a step or wait for
        // something else by now.
        if (run && !run->isDone && !run->isInside && run->wait == Wait::OtherRun && run->other.get() == this)
            run->Step();
    }
}

std::coroutine_handle<> Routine::promise_type::Ending::await_suspend(Handle ended) const noexcept {
    RoutineRun& run = *ended.promise().run;
    if (run.frames.size() == 1) return std::noop_coroutine();  // the run itself ended: Step cleans up
    run.frames.pop_back();
    auto awaiting = run.frames.back();
    // The ended child is suspended for good, so it may be destroyed here; run refers to the run
    // and not to the promise, and stays usable.
    ended.destroy();
    // Returning the parent's handle resumes it directly. For a stopped run control goes back to
    // Step, which destroys the remaining frames.
    return run.isStopped ? std::noop_coroutine() : std::coroutine_handle<>(awaiting);
}

void RoutineRun::Nested::await_resume() const {
    // Throws the child's error inside the parent, which may catch it. The exchange clears it, or
    // Finish would report it even so.
    if (run->error) std::rethrow_exception(std::exchange(run->error, nullptr));
}

RoutineRun::Nested Routine::promise_type::await_transform(Routine child) {
    Handle handle = std::exchange(child.handle, {});
    if (handle) {
        // Sharing the run makes the child's waits land there, and the next Step resumes the child
        // instead of its parent.
        handle.promise().run = run;
        run->frames.push_back(handle);
    }
    return {run, handle};
}

RoutineRun::Suspension Routine::promise_type::await_transform(Seconds seconds) {
    // At game time 12.5, a wait of 2 seconds is due in the first frame at 14.5 or later.
    run->resumeTime = Time::GameTime() + seconds.count;
    return run->WaitFor(RoutineRun::Wait::Time);
}

RoutineRun::Suspension Routine::promise_type::await_transform(Until until) {
    run->condition = std::move(until.condition);
    return run->WaitFor(RoutineRun::Wait::Condition);
}

RoutineRun::Suspension Routine::promise_type::await_transform(RoutineHandle other) {
    // An empty or finished handle costs one frame; followers of an ended run would not be stepped
    // again.
    if (!other.IsRunning()) return run->WaitFor(RoutineRun::Wait::Frame);
    run->other = other.run;
    // Weak, as the waiting run already holds the other one; strong pointers both ways would keep
    // the pair alive.
    other.run->followers.push_back(run->weak_from_this());
    return run->WaitFor(RoutineRun::Wait::OtherRun);
}

RoutineRun::Suspension Routine::promise_type::AwaitObject(std::shared_ptr<WaitObject> object) {
    bool isWaiting = object && object->KeepWaiting();  // asked at once, so that its work begins in this frame
    // An object that is ready at once is dropped, and IsDue then lets the routine go on in the
    // next frame.
    run->object = isWaiting ? std::move(object) : nullptr;
    return run->WaitFor(RoutineRun::Wait::Object);
}

bool RoutineHandle::IsRunning() const { return run && !run->isDone; }
void RoutineHandle::Stop() {
    if (run) run->Stop();
}

}  // namespace engine
