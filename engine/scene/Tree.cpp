/*
 * Runs the parts of a step or frame for the nodes: their callbacks, tweens, timed calls, waiting
 * tasks, deferred calls and deletions. Nodes join the four callback lists through enlist and leave
 * them through strike. Since callbacks may add entries or free nodes at any moment, the loops over
 * tweens, timed calls and waits fix their count first, mark what is done and erase it afterwards.
 * Freed nodes and cancelled tasks are collected and destroyed in deletions.
 */
#include "engine/scene/Tree.h"
#include "engine/scene/Program.h"
#include "engine/scene/Task.h"
#include "engine/scene/Tween.h"

// Defined here, where Tween is a complete type, as the unique_ptrs to tweens require.
Tree::Tree() = default;
Tree::~Tree() = default;

void Tree::plant() {
    top = make<Node>();
    top->setName("root");
    top->enterTree();
    top->becomeReady();
}

// ---- lists ----

template <class Call> void Tree::eachList(const Node& node, uint32_t callbacks, Call call) {
    // strike goes through the same filter, so a callback must be struck before its bit is set in
    // `switchedOff`; afterwards the node would stay in the list.
    callbacks &= node.classInfo().callbacks & ~node.switchedOff;
    if (callbacks & ON_STEP) call(stepping);
    if (callbacks & ON_FRAME) call(framing);
    if (callbacks & ON_ADVANCE_STEP) call(advancingSteps);
    if (callbacks & ON_ADVANCE) call(advancing);
}
void Tree::enlist(Node* node, uint32_t callbacks) {
    eachList(*node, callbacks, [node](TreeList& list) { list.add(node); });
}
void Tree::strike(Node* node, uint32_t callbacks) {
    eachList(*node, callbacks, [node](TreeList& list) { list.remove(node); });
}

void Tree::reorder() {
    // Only marks the lists; each one sorts itself when it is next used outside a pass.
    for (auto list : {&stepping, &framing, &advancingSteps, &advancing}) list->reorder();
    for (auto& [name, list] : groups) list.reorder();
}

std::vector<Node*> Tree::group(std::string_view name) {
    auto found = groups.find(std::string(name));
    return found == groups.end() ? std::vector<Node*>() : found->second.sorted();
}
std::vector<Weak<Node>> Tree::weakGroup(std::string_view name) {
    auto nodes = group(name);
    return {nodes.begin(), nodes.end()};
}

std::vector<Node*> Tree::outside() const {
    std::vector<Node*> nodes;
    for (auto& node : loose)
        if (node.get() != top) nodes.push_back(node.get());
    return nodes;
}

// ---- the parts of a frame ----

void Tree::wake(std::vector<Waiting*>& list, double dt) {
    // Tasks that start waiting meanwhile lie beyond `count` and are first looked at in the next
    // call.
    for (size_t i = 0, count = list.size(); i < count; ++i) {
        Waiting* waiting = list[i];
        if (!waiting || waiting->routine.promise().state->cancelled) continue;
        Node* owner = waiting->routine.promise().owner();
        // While the owner is still, isTime isn't asked, so this dt doesn't reach the wait.
        if ((owner && owner->isStill()) || !waiting->isTime(dt)) continue;
        // Both links are cut before resuming, because the routine may wait again or finish, and
        // `waiting` may be gone by then.
        list[i] = nullptr;
        waiting->list = nullptr;
        waiting->routine.promise().resume();
    }
    std::erase(list, nullptr);
}

void Tree::runStepCallbacks(double dt) {
    stepping.pass([dt](Node* node) {
        if (!node->resting) node->physicsStep(dt);
    });
}
void Tree::runFrameCallbacks(double dt) {
    framing.pass([dt](Node* node) {
        if (!node->resting) node->frame(dt);
    });
}

void Tree::advanceTweens(double dt, bool onSteps) {
    for (size_t i = 0, count = tweens.size(); i < count; ++i) {
        // The vector may grow while a tween runs, but the tween itself stays at its address. A
        // tween whose owner is gone ends without sending `finished`.
        Tween* tween = tweens[i].get();
        if (tween->steps != onSteps || tween->over) continue;
        Node* owner = tween->owner;
        if (!owner)
            tween->over = true;
        else if (!owner->resting)
            tween->advance(dt);
    }
    std::erase_if(tweens, [](auto& tween) { return tween->over; });
}

void Tree::advanceSteps(double dt) {
    advanceTweens(dt, true);
    advancingSteps.pass([dt](Node* node) {
        if (!node->resting) node->advanceStep(dt);
    });
}

void Tree::advanceFrames(double dt) {
    advanceTweens(dt, false);
    for (size_t i = 0, count = timed.size(); i < count; ++i) {
        Node* owner = timed[i].owner;
        // For a resting owner the subtraction is skipped, so its remaining time is kept.
        if (!owner || owner->resting || (timed[i].left -= dt) > 1e-9) continue;
        // Moved out first, as the call may add timed entries and so reallocate the vector. The
        // null owner marks the entry for removal.
        auto run = std::move(timed[i].run);
        timed[i].owner = nullptr;
        run();
    }
    std::erase_if(timed, [](auto& entry) { return !entry.owner; });
    advancing.pass([dt](Node* node) {
        if (!node->resting) node->advance(dt);
    });
}

void Tree::deferredCalls() {
    while (!calls.empty()) { // also runs calls that are added meanwhile
        Call call = std::move(calls.front());
        calls.pop_front();
        if (call.owner) call.run();
    }
}

// ---- the end of nodes ----

void Tree::deletions() {
    // Each batch is swapped out before it is worked through, so tasks cancelled or nodes freed
    // meanwhile land in a new list and the outer loop picks them up.
    while (!cancelled.empty())
        for (auto& task : std::exchange(cancelled, {}))
            if (!task->over) task->routine.destroy();
    while (!dying.empty())
        for (auto& node : std::exchange(dying, {}))
            if (node) end(node);
}

// Ends a node with all below it: sends their `deleted`, destroys their tasks, empties all references to them,
// and only then deletes them.
void Tree::end(Node* node) {
    auto below = [](Node* top) {
        std::vector<Weak<Node>> all{top};
        // `all` grows while it is walked, so parents come before their children and the index
        // stays valid when the vector reallocates.
        for (size_t i = 0; i < all.size(); ++i)
            for (auto& child : all[i]->below) all.emplace_back(child.get());
        return all;
    };
    if (node->inTree && node == top) node->leaveTree();
    node->detach();
    for (auto& each : below(node))
        if (each) each->deleted();
    // A `deleted` handler may have attached the node again or changed what is below it, so it is
    // detached once more and the list is built anew.
    node->detach();

    auto ending = below(node);
    for (auto& each : ending)
        for (auto routine : std::exchange(each->tasks, {})) routine.destroy();
    // Anchors are gathered first, since marking one dead also empties the weak references in
    // `ending`. All are marked before any node is destroyed, so no destructor can reach a sibling
    // or child through a Weak.
    std::vector<Anchor*> anchors;
    for (auto& each : ending) anchors.push_back(each->sharedAnchor());
    for (auto anchor : anchors) anchor->alive = false;
    auto last = node->release();
}

void Tree::clear() {
    if (top) top->free();
    deletions();
    // One node at a time, as its deletion may add or remove other loose nodes. Calls, timed
    // entries and tweens are cleared last because handlers may still add some.
    while (!loose.empty()) {
        loose.back()->dying = true;
        dying.push_back(loose.back().get());
        deletions();
    }
    top = nullptr;
    calls.clear();
    timed.clear();
    tweens.clear();
}
