// Tasks: member functions of nodes that can wait, so that a sequence in time is written line by line.
//
//   Task Lamp::blink(int times) {              // arguments by value: they live as long as the routine
//       for (int i = 0; i < times; ++i) {
//           setVisible(!isVisible());
//           co_await seconds(0.1);
//       }
//   }
//   Task Stage::build() {
//       co_await nextFrame();                  // at the first wait, the caller goes on
//       co_await map->generate();              // another task, to its end
//       int ore = co_await map->dug.next();    // a signal, with what it gives
//       co_await until([this] { return ready; });
//       auto glow = lamp->blink(100);
//       co_await seconds(2);
//       glow.cancel();                         // ends `blink` early and destroys its locals
//   }
//
// A task ends silently with its node; if it waits for a signal of a freed object, it never goes on.
// Nodes that `setResting` has switched off go on with their tasks. An exception, such as a failed check of a
// test, reaches the code that resumed the task.
#pragma once
#include "engine/scene/Program.h"
#include <coroutine>

struct TaskState;

struct Task {
    struct promise_type;
    using Routine = std::coroutine_handle<promise_type>;

    void cancel(); // its local variables are destroyed with the next deletions
    bool isOver() const;

    struct promise_type {
        std::shared_ptr<TaskState> state;

        template <class N, class... A> promise_type(N& owner, A&&...)
            : promise_type(static_cast<Node*>(&owner)) {}
        explicit promise_type(Node* owner);
        ~promise_type();
        Task get_return_object() { return {state}; }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }

        Node* owner() const;
        void resume(); // every wait ends with this call
    };

    // `co_await task` waits for its end. If the waiting task is cancelled, this one is cancelled too.
    struct Wait {
        std::shared_ptr<TaskState> state;
        ~Wait();
        bool await_ready() const;
        void await_suspend(Routine waiter);
        void await_resume() {}
    };
    Wait operator co_await() const { return {state}; }

    std::shared_ptr<TaskState> state;
};

struct TaskState { // may outlive the routine, so that others can ask whether it is over
    Task::Routine routine;
    Weak<Node> owner;
    bool over = false, cancelled = false;
    std::shared_ptr<TaskState> waiter{};
};

// Base of everything that a task can wait for, except signals and other tasks. The tree calls `isTime` in
// each step, in each frame or after each drawn picture; `wanted` chooses which.
class Waiting {
public:
    Waiting() = default;
    Waiting(const Waiting&) = delete;
    virtual ~Waiting();
    virtual bool isTime(double dt) = 0;

    bool await_ready() const { return false; }
    void await_suspend(Task::Routine waiting) {
        routine = waiting;
        (list = &wanted(tree()))->push_back(this);
    }
    void await_resume() const {}

protected:
    virtual std::vector<Waiting*>& wanted(Tree& tree) const { return tree.frameWaits; }
    static std::vector<Waiting*>& steps(Tree& tree) { return tree.stepWaits; }
    static std::vector<Waiting*>& pictures(Tree& tree) { return tree.drawWaits; }

private:
    friend class Tree;
    std::vector<Waiting*>* list = nullptr;
    Task::Routine routine;
};

struct seconds : Waiting {
    explicit seconds(double time) : left(time) {}
    bool isTime(double dt) override { return (left -= dt) <= 1e-9; }
    double left;
};
struct nextFrames : Waiting {
    explicit nextFrames(int count) : left(count) {}
    bool isTime(double) override { return --left <= 0; }
    int left;
};
inline nextFrames nextFrame() { return nextFrames(1); }
struct nextSteps : nextFrames {
    using nextFrames::nextFrames;
    std::vector<Waiting*>& wanted(Tree& tree) const override { return steps(tree); }
};
inline nextSteps nextStep() { return nextSteps(1); }
struct pictureDrawn : Waiting {
    bool isTime(double) override { return true; }
    std::vector<Waiting*>& wanted(Tree& tree) const override { return pictures(tree); }
};
struct until : Waiting { // the condition is asked once a frame
    explicit until(std::function<bool()> condition) : condition(std::move(condition)) {}
    bool isTime(double) override { return condition(); }
    std::function<bool()> condition;
};
