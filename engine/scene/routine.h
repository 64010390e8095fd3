// Routines: work that goes on over many frames, written from top to bottom.
//
//     Routine Door::Open() {
//         PlaySfx("door");
//         co_await Seconds(0.5f);                        // game time; RealSeconds goes on while the game is paused
//         while (_angle < 90) { _angle += 90 * Time::deltaTime; co_await NextFrame(); }
//         co_await Close();                              // another routine, to its end
//     }
//     _opening = StartRoutine(Open());
//
// A routine that is a method ends when its object is destroyed, and a routine that waits for it goes on.
// The destructors of a stopped routine run only later, so steps that others rely on don't belong in a scope guard.
// Two traps of the compiler: name a lambda or an aggregate on the line before the co_await that uses it.
#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include <coroutine>
#include <exception>
#include <memory>
#include <type_traits>

class Component;
struct AnswerWait;
struct RoutineState;

// Refers to a running routine; empty once it has ended.
class RoutineHandle {
public:
    explicit operator bool() const;
private:
    friend class Component;
    friend class Routines;
    Ref<RoutineState> _state;
};

struct NextFrame {};
struct Seconds { explicit Seconds(float time) : time(time) {} float time; };
struct RealSeconds { explicit RealSeconds(float time) : time(time) {} float time; };
struct NextFixedStep {};
// Waits until the condition holds, tested once per frame. Takes a named callable only: see above.
template <class F> struct Until {
    explicit Until(F& condition) : condition(&condition) {}
    F* condition;
};

class Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine() = default;
    Routine(Routine&& o) noexcept : _frame(o._frame) { o._frame = nullptr; }
    Routine& operator=(Routine&& o) noexcept { std::swap(_frame, o._frame); return *this; }
    ~Routine() { if (_frame) _frame.destroy(); }

    struct Wait {                                         // what a suspended routine waits for
        enum Kind { Frame, Game, Real, Fixed, Condition, Inner } kind = Frame;
        double until = 0;                                 // the time at which the wait ends. For a condition, it is the time limit
        bool (*test)(void*) = nullptr;
        void* context = nullptr;
        std::shared_ptr<const void> kept;                 // keeps alive what the wait needs
    };

    struct promise_type {
        Wait wait;
        Frame inner = nullptr;                            // the routine for which this one waits
        std::exception_ptr fault;                         // an exception that was thrown by `inner` or by the condition
        Ref<const Thing> self;                            // the object whose method the routine is

        promise_type() = default;
        template <class Self, class... Args> explicit promise_type(Self& first, Args&...) {
            if constexpr (std::is_convertible_v<decltype(&first), const Thing*>) self = &first;
        }
        ~promise_type() { if (inner) inner.destroy(); }
        bool Orphaned() const { return self.Id() && !self; }
        Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { fault = std::current_exception(); }
        static void* operator new(size_t size) { return TakeMemory(size); }
        static void operator delete(void* memory, size_t size) { GiveMemory(memory, size); }

        struct Pause : std::suspend_always {              // rethrows in the routine what it waited for has thrown
            promise_type* promise;
            explicit Pause(promise_type* p) : promise(p) {}
            void await_resume() const;
        };
        Pause await_transform(NextFrame) { wait = {Wait::Frame}; return Pause(this); }
        Pause await_transform(NextFixedStep) { wait = {Wait::Fixed}; return Pause(this); }
        Pause await_transform(Seconds s);
        Pause await_transform(RealSeconds s);
        Pause await_transform(Routine&& routine);
        Pause await_transform(AnswerWait answer);  // see answer.h
        template <class F> Pause await_transform(Until<F> u) {
            wait = {Wait::Condition, Infinity, [](void* f) { return bool((*static_cast<F*>(f))()); }, u.condition};
            return Pause(this);
        }
    };

private:
    friend class Routines;
    explicit Routine(Frame frame) : _frame(frame) {}
    Frame _frame = nullptr;
};

// The scheduler. Only components and the frame loop call it.
class Routines {
public:
    static RoutineHandle Start(Component* owner, Routine routine);
    static void Stop(RoutineHandle& handle);
    static void StopAll(const Component* owner);
    static void ResumeFrame();                            // resumes routines that wait for a frame, a time or a condition
    static void ResumeFixed();
    static void FreeEnded();                              // destroys the locals of routines that have ended, and frees their memory
    static int Count();
private:
    static void Resume(bool fixed);
    static void Run(RoutineState& state, bool due, bool fixed);
    static bool Step(RoutineState& state, Routine::Frame routine, bool due, bool fixed);
};
