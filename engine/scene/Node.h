// The nodes of the tree: what owns, finds, groups and ends them.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Register.h"
#include <span>
#include <string>
#include <string_view>

class Node2D;
class Tween;

class Node : public Object {
public:
    using Self = Node;
    static const ClassInfo& info();
    const ClassInfo& classInfo() const override { return info(); }
    Node();
    ~Node() override;

    // ---- moments: override what you need, what you don't costs nothing ----
    virtual void onBuilt() {}           // once, whole with fields and children: fetch and connect them here
    virtual void onEnter() {}           // at each entry into the tree, parent first
    virtual void onReady() {}           // once, children first, for what needs the tree
    virtual void onLeave() {}           // at each way out, children first
    virtual void physicsStep(double) {} // 60 times a second, by priority and tree order
    virtual void frame(double) {}       // once a picture, in the same order
    virtual void advanceStep(double) {} // for the engine's own moving parts, timers and animations:
    virtual void advance(double) {}     // after all steps or frames of the game
    Signal<> entered, leaving, deleted;

    // ---- the tree owns its nodes ----
    template <class T> T* add(T* child) { return attach(child, SIZE_MAX), child; }
    template <class T> T* insert(size_t index, T* child) { return attach(child, index), child; }
    template <class T> T* addAfter(Node* sibling, T* child) {
        return attach(child, sibling->index() + 1), child;
    }
    void detach();                     // out of the tree, alive, until somebody adds or frees it
    virtual void giveTo(Node* parent); // keeps its place in the world; a playing sound goes on
    void moveToIndex(size_t index);    // among its siblings; past the end is the last
    virtual void free();               // ends with the next deletions; until then it stays where it is
    void freeNow();                    // also out of tree, groups and physics at once
    bool isDying() const;              // it or one above it is marked
    bool isInTree() const { return inTree; }

    Node* parent() const { return above; }
    virtual Node2D* as2D() { return nullptr; } // quicker than a cast, as each frame asks often
    // What it is to the picture. Nothing above a view places, tints or hides what is below it.
    enum class PictureRole : uint8_t { None, Place, Item, Layer, View };
    virtual PictureRole pictureRole() const { return PictureRole::None; }
    std::span<const std::unique_ptr<Node>> children() const { return below; }
    size_t index() const;
    const std::string& name() const { return ownName; }
    void setName(std::string_view name);    // a clash gets a number; the old name is free at once
    std::string treePath() const;           // "/Level/Map"; the same on all peers
    bool isBefore(const Node* other) const; // in tree order, parent before child
    bool isAbove(const Node* other) const;

    // ---- finding: none if it is missing or of another class ----
    template <class T = Node> T* child(std::string_view path) const {
        return as<T>(findChild(path));
    } // "A/B", "../C", "/Level"
    template <class T> T* child() const; // the first of this class
    template <class T = Node> T* descendant(std::string_view name) const {
        return as<T>(findBelow(name));
    } // "Name", "Name*", "*Name"
    template <class T = Node> T* inScene(std::string_view name) const {
        return sceneRoot()->template descendant<T>(name);
    }
    template <class T> T* ancestor() const; // the nearest above of this class
    Node* sceneRoot() const;                // the root of the scene file it came from
    std::string scenePath() const;          // of that file, for roots alone; else empty

    // ---- groups, marks, the peer that decides for it ----
    void join(std::string_view group);
    void quit(std::string_view group); // "buff*": all that begin so
    bool isIn(std::string_view group) const;
    const std::vector<std::string>& groups() const { return ownGroups; }
    void setMark(std::string_view name, Value value);
    void setMark(std::string_view name, Object* object);
    Value mark(std::string_view name) const;
    template <class T = Node> T* markedNode(std::string_view name) const { return as<T>(markedObject(name)); }
    bool hasMark(std::string_view name) const; // none or a freed node counts as absent
    void removeMark(std::string_view name);
    int authority() const; // a peer's id; the parent's unless set, 1 at the top
    void setAuthority(int peer) { ownAuthority = peer; }

    // ---- time: all of it ends with its node ----
    void later(std::function<void()> call) override;        // with the next deferred calls
    void after(double seconds, std::function<void()> call); // a second one does not replace the first
    Tween& tween();

    // ---- switches ----
    int priority() const { return ownPriority; }
    void setPriority(int priority);          // low first, 0 unless set
    void setStepping(bool on);               // its own steps; switched on, it has the next one
    void setFraming(bool on);                // its own frames
    void setHearing(bool on) { hears = on; } // its own input
    // Each of these also counts for everything below. A node that rests or stands still has no callbacks,
    // timers, tweens, animations, input or sounds. Its deferred calls and signals go on.
    void setResting(bool rests);                             // its bodies leave the physics; tasks go on
    void setStill(bool still) { rest(STANDS_STILL, still); } // its bodies stay in place; tasks wait
    void setAwake(bool awake) { rest(STAYS_AWAKE, awake); }  // goes on when a node above stands still
    bool isResting() const { return resting; }
    bool isStill() const { return resting & STANDS_STILL; }
    bool isAway() const { return resting & IS_AWAY; }
    Signal<> restChanged;

protected:
    // For the engine's own nodes: it came into the tree, left it, went to rest or woke. So the game may
    // override onEnter and onLeave without a word to their base.
    virtual void onPresence() {}
    virtual void onChildrenChanged() {} // for the engine's own: one came, went or changed its place

private:
    friend class Tree;
    friend class SceneFile;
    friend struct Task;
    friend void adopt(Node*);
    friend void finishBuilding(Node*);
    struct Names;
    struct Mark;

    void attach(Node* child, size_t index);
    std::unique_ptr<Node> release();
    void enterTree();
    void becomeReady();
    void leaveTree();
    enum : uint8_t { STANDS_STILL = 1, IS_AWAY = 2, STAYS_AWAKE = 4 };
    void rest(uint8_t how, bool on);
    void updateRest();
    void giveName(Node* child, std::string_view wanted);
    Node* findChild(std::string_view path) const;
    Node* findNamed(std::string_view name) const;
    Node* findBelow(std::string_view name) const;
    Object* markedObject(std::string_view name) const;
    const Mark* findMark(std::string_view name) const;
    void switchCallback(uint32_t callback, bool on);

    Node* above = nullptr;
    std::vector<std::unique_ptr<Node>> below;
    std::string ownName;
    std::vector<std::string> ownGroups;
    std::vector<std::coroutine_handle<>> tasks;
    std::unique_ptr<Names> names; // of the children, once there are many
    std::unique_ptr<std::vector<Mark>> marks;
    std::shared_ptr<const std::string> file; // a scene's root knows where it came from
    mutable uint32_t place = 0;              // among the siblings, right while the parent's `placed` holds
    mutable bool placed = true;
    bool dying = false, inTree = false, wasBuilt = false, wasReady = false;
    uint8_t rests = 0, resting = 0; // set here; set here or above
    bool hears = true;
    uint32_t switchedOff = 0; // callbacks that it doesn't want now
    int ownPriority = 0, ownAuthority = 0;
};

template <class T> T* Node::child() const {
    for (auto& node : below)
        if (auto found = as<T>(node.get())) return found;
    return nullptr;
}
template <class T> T* Node::ancestor() const {
    for (Node* node = above; node; node = node->above)
        if (auto found = as<T>(node)) return found;
    return nullptr;
}
