// All nodes of one program. Calls them in order, and keeps their groups, waiting tasks and deletions.
#pragma once
#include "engine/scene/Node.h"
#include "engine/scene/TreeList.h"
#include <deque>
#include <unordered_map>

class Waiting;
struct TaskState;

class Tree {
public:
    Tree();
    ~Tree();
    Node* root() const { return top; }

    // ---- groups: only nodes in the tree, in tree order, which is the same on every peer ----
    std::vector<Node*> group(std::string_view name);
    template <class T = Node> T* first(std::string_view name) {
        for (Node* node : group(name))
            if (T* found = as<T>(node)) return found;
        return nullptr;
    }
    // Runs `call` for each member of a group. Members may be freed meanwhile. If `call` returns true, the
    // loop ends.
    template <class T, class Call> bool each(std::string_view name, Call call) {
        for (auto& node : weakGroup(name)) {
            T* member = as<T>(node);
            if (!member) continue;
            if constexpr (std::is_same_v<std::invoke_result_t<Call, T&>, bool>) {
                if (call(*member)) return true;
            } else
                call(*member);
        }
        return false;
    }

    size_t size() const { return count; } // number of all nodes, in and outside the tree
    std::vector<Node*> outside() const;   // nodes outside the tree, to find forgotten ones
    void plant();                         // makes the root; called once the program is complete
    void clear();                         // deletes all nodes

private:
    friend class Node;
    friend class Program;
    friend class Waiting;
    friend struct Task;
    friend void adopt(Node*);

    struct Call {
        Weak<Object> owner;
        std::function<void()> run;
    };
    struct Timed {
        Weak<Node> owner;
        double left;
        std::function<void()> run;
    };
    std::vector<Weak<Node>> weakGroup(std::string_view name);
    // Runs `call` with the list of each callback that the node overrides and hasn't switched off.
    template <class Call> void eachList(const Node& node, uint32_t callbacks, Call call);
    void enlist(Node* node, uint32_t callbacks);
    void strike(Node* node, uint32_t callbacks);
    void reorder(); // needed after nodes have changed their order

    // The parts of a step or frame, which Program::step and Program::frame put in order.
    void wake(std::vector<Waiting*>& list, double dt);
    void runStepCallbacks(double dt);
    void runFrameCallbacks(double dt);
    void advanceTweens(double dt, bool onSteps);
    void advanceSteps(double dt);
    void advanceFrames(double dt);
    void deferredCalls();
    void deletions();
    void end(Node* node);

    Node* top = nullptr;
    size_t count = 0;
    std::vector<std::unique_ptr<Node>> loose;
    std::vector<Weak<Node>> dying;
    TreeList stepping{true}, framing{true}, advancingSteps{true}, advancing{true};
    std::unordered_map<std::string, TreeList> groups;
    std::deque<Call> calls;
    std::vector<Timed> timed;
    std::vector<std::unique_ptr<Tween>> tweens;
    std::vector<Waiting*> stepWaits, frameWaits, drawWaits;
    std::vector<std::shared_ptr<TaskState>> cancelled;
};
