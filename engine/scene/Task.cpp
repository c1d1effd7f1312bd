/*
 * Runs coroutines that belong to nodes. Routine and handles share a TaskState that outlives the
 * routine, so asking or cancelling late touches no destroyed frame. Cancelling only marks the
 * state and queues it with the tree.
 */
#include "engine/scene/Task.h"

Task::promise_type::promise_type(Node* owner) : state(std::make_shared<TaskState>()) {
    state->routine = Routine::from_promise(*this);
    state->owner = owner;
    owner->tasks.push_back(state->routine);
}

// Runs whenever a task ends, also if it was cancelled.
Task::promise_type::~promise_type() {
    state->over = true;
    if (Node* node = owner()) std::erase(node->tasks, std::coroutine_handle<>(state->routine));
}

Node* Task::promise_type::owner() const { return state->owner; }

void Task::promise_type::resume() {
    auto kept = state; // keeps the state alive: resuming may destroy this promise
    if (kept->cancelled) return;
    try {
        kept->routine.resume();
    } catch (...) {
        // An exception that leaves the routine suspends it for good without freeing its frame.
        kept->routine.destroy();
        throw;
    }
    // The waiter is taken out before it resumes, so the end of its Wait doesn't count as a
    // cancelled wait.
    if (kept->over && kept->waiter && !kept->waiter->over)
        std::exchange(kept->waiter, nullptr)->routine.promise().resume();
}

void Task::cancel() {
    if (isOver() || std::exchange(state->cancelled, true)) return;
    tree().cancelled.push_back(state);
}
bool Task::isOver() const { return !state || state->over || state->cancelled; }

bool Task::Wait::await_ready() const { return state->over; }
void Task::Wait::await_suspend(Routine waiter) { state->waiter = waiter.promise().state; }
Task::Wait::~Wait() {
    if (state && state->waiter) Task{state}.cancel();
}

// Blanks the entry instead of erasing it, so the others keep their places.
Waiting::~Waiting() {
    if (!list) return;
    for (auto& waiting : *list)
        if (waiting == this) waiting = nullptr;
}
