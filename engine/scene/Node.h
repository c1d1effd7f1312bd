// A node of the tree: an object of the game that owns its children and gets a call each step or frame.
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

    // ---- moments: override what you need; a callback that isn't overridden costs nothing ----
    virtual void onBuilt() {}           // once, when fields and children are complete: connect them here
    virtual void onEnter() {}           // each time it enters the tree, parents first
    virtual void onReady() {}           // once, after the first onEnter, children first
    virtual void onLeave() {}           // each time it leaves the tree, children first
    virtual void physicsStep(double) {} // 60 times a second, by priority and tree order
    virtual void frame(double) {}       // once for each picture, by priority and tree order
    // For the engine's timers and animations: runs after all physicsStep calls.
    virtual void advanceStep(double) {}
    virtual void advance(double) {} // for the engine: runs after all frame calls
    Signal<> entered, leaving, deleted;

    // ---- the tree owns its nodes ----
    template <class T> T* add(T* child) { return attach(child, SIZE_MAX), child; }
    template <class T> T* insert(size_t index, T* child) { return attach(child, index), child; }
    template <class T> T* addAfter(Node* sibling, T* child) {
        return attach(child, sibling->index() + 1), child;
    }
    void detach();                     // leaves its parent and lives on outside the tree
    virtual void giveTo(Node* parent); // new parent, same place in the world; sounds play on
    void moveToIndex(size_t index);    // among its siblings; too high an index means the last
    virtual void free();               // deletes it after this step or frame; until then it stays in the tree
    void freeNow();                    // like free(), but it leaves tree, groups and physics at once
    bool isDying() const;              // it or a node above it was freed and awaits deletion
    bool isInTree() const { return inTree; }

    Node* parent() const { return above; }
    virtual Node2D* as2D() { return nullptr; } // quicker than a cast: drawing asks it for each node
    // How the renderer treats the node. Nothing above a view places, tints or hides the nodes below the view.
    enum class PictureRole : uint8_t { None, Place, Item, Layer, View };
    virtual PictureRole pictureRole() const { return PictureRole::None; }
    // The children that may draw something, themselves or through nodes below them. A mine has thousands of
    // other nodes, which a picture shouldn't touch.
    const std::vector<Node*>& picturedChildren() const;
    std::span<const std::unique_ptr<Node>> children() const { return below; }
    size_t index() const;
    const std::string& name() const { return ownName; }
    void setName(std::string_view name);    // adds a number if a sibling has this name
    std::string treePath() const;           // "/Level/Map"; remote calls find the node by it
    bool isBefore(const Node* other) const; // in tree order, parent before child
    bool isAbove(const Node* other) const;

    // ---- finding: nullptr if the node is missing or of another class ----
    // Finds a node by its path, such as "A/B", "../C" or "/Level".
    template <class T = Node> T* child(std::string_view path) const { return as<T>(findChild(path)); }
    template <class T> T* child() const; // the first child of this class
    // Searches all nodes below for "Name", "Name*" or "*Name".
    template <class T = Node> T* descendant(std::string_view name) const { return as<T>(findBelow(name)); }
    template <class T = Node> T* inScene(std::string_view name) const {
        return sceneRoot()->template descendant<T>(name);
    }
    template <class T> T* ancestor() const; // the nearest node above it of this class
    Node* sceneRoot() const;                // the root of the scene file it came from
    std::string scenePath() const;          // the scene file if this is the root of a scene; else empty

    // ---- groups; marks, which are values by name that any code may set; the peer in charge ----
    void join(std::string_view group);
    void quit(std::string_view group); // "buff*" quits all groups that begin with "buff"
    bool isIn(std::string_view group) const;
    const std::vector<std::string>& groups() const { return ownGroups; }
    void setMark(std::string_view name, Value value);
    void setMark(std::string_view name, Object* object);
    Value mark(std::string_view name) const;
    template <class T = Node> T* markedNode(std::string_view name) const { return as<T>(markedObject(name)); }
    bool hasMark(std::string_view name) const; // false if the value is none or its node was freed
    void removeMark(std::string_view name);
    int authority() const; // the id of the peer in charge; the parent's unless set, at the top the host's
    void setAuthority(int peer) { ownAuthority = peer; }

    // ---- time: pending calls and tweens are dropped when the node ends ----
    void later(std::function<void()> call) override;        // with the next deferred calls
    void after(double seconds, std::function<void()> call); // several calls may be pending
    Tween& tween();

    // ---- switches ----
    int priority() const { return ownPriority; }
    void setPriority(int priority); // lower numbers run first; 0 unless set
    void setStepping(bool on);      // physicsStep on or off
    void setFraming(bool on);       // frame on or off
    // The next three functions also apply to all nodes below. A node that rests or stands still has no
    // callbacks, timers, tweens, animations, input or sounds. Its deferred calls and signals go on.
    void setResting(bool rests);                             // its bodies leave the physics; tasks go on
    void setStill(bool still) { rest(STANDS_STILL, still); } // its bodies stay in place; tasks wait
    void setAwake(bool awake) { rest(STAYS_AWAKE, awake); }  // goes on when a node above stands still
    bool isResting() const { return resting; }
    bool isStill() const { return resting & STANDS_STILL; }
    bool isAway() const { return resting & IS_AWAY; }
    Signal<> restChanged;

protected:
    // Only for the engine's nodes: called when the node enters or leaves the tree, rests or wakes. They use
    // it in place of onEnter and onLeave, so classes derived from them needn't call the base class there.
    // The exception is SoundPlayer, whose onEnter() must be called.
    virtual void onPresence() {}
    virtual void onChildrenChanged() {} // only for the engine: a child was added, removed or moved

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
    void forgetPictured();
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
    std::unique_ptr<Names> names;                         // finds children by name; made once there are many
    mutable std::unique_ptr<std::vector<Node*>> pictured; // see `picturedChildren`; null after a change
    std::unique_ptr<std::vector<Mark>> marks;
    std::shared_ptr<const std::string> file; // the scene file; only set in the scene's root
    mutable uint32_t place = 0; // index among the siblings; valid while the parent's `placed` is true
    mutable bool placed = true;
    bool dying = false, inTree = false, wasBuilt = false, wasReady = false;
    uint8_t rests = 0, resting = 0; // rests: set on this node; resting: in effect, also through nodes above
    uint32_t switchedOff = 0;       // bits of Callback that are off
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
