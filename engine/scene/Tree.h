// All nodes of one program: their order in the frame, their groups, what waits, and how they end.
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

    // ---- groups: those in the tree, in its order, the same on every peer ----
    std::vector<Node*> group(std::string_view name);
    template <class T = Node> T* first(std::string_view name) {
        for (Node* node : group(name))
            if (T* found = as<T>(node)) return found;
        return nullptr;
    }
    // Over a snapshot; those freed meanwhile are passed over. A call that answers true ends it.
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

    size_t size() const { return count; } // of all nodes, in and outside the tree
    std::vector<Node*> outside() const;   // those that stand in no tree: nobody should be forgotten there
    void plant();                         // the root, once the program stands
    void clear();                         // ends them all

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
    // In the lists of those callbacks that it has and wants.
    template <class Call> void eachList(const Node& node, uint32_t callbacks, Call call);
    void enlist(Node* node, uint32_t callbacks);
    void strike(Node* node, uint32_t callbacks);
    void reorder(); // nodes changed their places

    // The parts of a frame, in the order in which Program calls them.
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
