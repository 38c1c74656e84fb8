// Work that spans frames, written as one function:
//
//     Routine Door::Open() {
//         for (int i = 0; i < 10; ++i) { Raise(0.1f); co_await NextFrame(); }
//         co_await Seconds(2);
//         co_await Close();            // another routine: goes on in the frame in which that one ends
//     }
//     StartRoutine(Open());
//
// Making a routine runs nothing. Starting it runs the first step inside the start call; after that it resumes once per
// frame, from the next frame on, even if what it waits for is already done. Parameters are taken by value: the call
// that made the routine has long returned.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class Component;
class RoutineRun;
template <class>
class ClassDescription;

/// Something that a routine waits for by asking once per frame.
class WaitObject {
public:
    virtual ~WaitObject() = default;
    virtual bool KeepWaiting() = 0;
};

struct NextFrame {};
struct EndOfFrame {};  ///< after this frame's drawing
struct Seconds {       ///< of game time
    explicit Seconds(float count) : count(count) {}
    float count;
};
struct Until {  ///< asked once per frame, starting with the next
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    std::function<bool()> condition;
};

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine() = default;
    explicit Routine(Handle handle) : handle(handle) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }
    explicit operator bool() const { return bool(handle); }

private:
    friend class RoutineRun;
    friend struct promise_type;
    Handle handle;
};

/// Names one started routine. Cheap to copy; stopping an ended one does nothing.
class RoutineHandle {
public:
    static void Describe(ClassDescription<RoutineHandle>& about);

    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run(std::move(run)) {}
    bool IsRunning() const;
    void Stop();  ///< also from inside the routine itself, which then ends at its next wait
    bool operator==(const RoutineHandle& other) const = default;

private:
    friend class RoutineRun;
    friend struct Routine::promise_type;
    std::shared_ptr<RoutineRun> run;
};

/// One started routine with the routines that it awaits.
class RoutineRun : public std::enable_shared_from_this<RoutineRun> {
public:
    static RoutineHandle Start(Component& host, Routine routine);
    static void StopAllOf(const Component& host);

    // for the frame loop
    static void ResumeDue();
    static void ResumeEndOfFrame();
    static void StopEverything();

    ~RoutineRun();

private:
    friend class RoutineHandle;
    friend struct Routine::promise_type;

    enum class Wait : uint8_t { Frame, EndOfFrame, Time, Condition, Object, OtherRun };

    struct Suspension {
        RoutineRun* run;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const {}
    };
    struct Nested {
        bool await_ready() const noexcept { return !child; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<>) const noexcept {
            return run->isStopped ? std::noop_coroutine() : std::coroutine_handle<>(child);
        }
        void await_resume() const;
        RoutineRun* run;
        Routine::Handle child;
    };

    Suspension WaitFor(Wait kind);
    bool IsDue();
    void Step();
    void Stop();
    void Finish();

    std::vector<Routine::Handle> frames;  ///< the started routine and, innermost last, what it awaits
    Ref<Component> host;
    Wait wait = Wait::Frame;
    bool isInside = false, isStopped = false, isDone = false;
    int waitingSince = 0;  ///< frame number
    double resumeTime = 0;
    std::function<bool()> condition;
    std::shared_ptr<WaitObject> object;
    std::shared_ptr<RoutineRun> other;
    std::vector<std::weak_ptr<RoutineRun>> followers;  ///< runs that wait for this one
    std::exception_ptr error;                          ///< on its way from an awaited routine to the one that awaits it
};

struct Routine::promise_type {
    struct Ending {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) const noexcept;
        void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    Ending final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { run->error = std::current_exception(); }

    RoutineRun::Suspension await_transform(NextFrame) { return run->WaitFor(RoutineRun::Wait::Frame); }
    RoutineRun::Suspension await_transform(EndOfFrame) { return run->WaitFor(RoutineRun::Wait::EndOfFrame); }
    RoutineRun::Suspension await_transform(Seconds seconds);
    RoutineRun::Suspension await_transform(Until until);
    RoutineRun::Suspension await_transform(RoutineHandle other);
    /// Null means that nothing could be started: goes on in the next frame.
    template <class T>
        requires std::derived_from<T, WaitObject>
    RoutineRun::Suspension await_transform(std::shared_ptr<T> object) {
        return AwaitObject(std::move(object));
    }
    RoutineRun::Nested await_transform(Routine child);

    RoutineRun::Suspension AwaitObject(std::shared_ptr<WaitObject> object);

    RoutineRun* run = nullptr;
};

}  // namespace engine
