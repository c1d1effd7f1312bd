/*
 * Keeps a tree in which each node owns its children, and tells nodes when they enter, become
 * ready, leave or rest. A made node starts in the tree's loose list; attach and detach move
 * ownership between that list and `below` by way of release. attach settles links, name and rest
 * state before the child enters. Callbacks may change the tree during a walk, so the entering and
 * leaving walks go by index and check `inTree` again. Sibling places, the name table and the list
 * of children to draw are caches that each change must update or mark as stale.
 */
#include "engine/scene/Node.h"
#include "engine/scene/Program.h"
#include "engine/scene/RestChanges.h"
#include "engine/scene/Tween.h"
#include <algorithm>
#include <unordered_map>

namespace {
constexpr size_t MANY_CHILDREN = 16; // with more children, a table finds them by name

// Adds a number to a name: "Tile" becomes "Tile12". After a digit it adds "_" first: "Slot1_2".
std::string numbered(const std::string& base, int number) {
    bool digit = !base.empty() && std::isdigit(static_cast<unsigned char>(base.back()));
    return base + (digit ? "_" : "") + std::to_string(number);
}
// Undoes numbered: "Tile12" gives "Tile" and "Slot1_2" gives "Slot1". A name made of digits alone
// gives an empty string, which giveName has to handle.
std::string baseOf(const std::string& name) {
    size_t end = name.size();
    while (end > 0 && std::isdigit(static_cast<unsigned char>(name[end - 1]))) --end;
    return name.substr(0, end > 1 && name[end - 1] == '_' ? end - 1 : end);
}
// A lone "*" matches every name, since nothing is left to compare. A star in the middle is an
// ordinary character.
bool matches(std::string_view name, std::string_view wanted) {
    if (wanted.starts_with('*')) return name.ends_with(wanted.substr(1));
    if (wanted.ends_with('*')) return name.starts_with(wanted.substr(0, wanted.size() - 1));
    return name == wanted;
}
} // namespace

struct Node::Names {
    std::unordered_map<std::string, Node*> nodes;
    std::unordered_map<std::string, int> free; // by name without number: the smallest number that may be free

    void add(Node* node) { nodes[node->ownName] = node; }
    void remove(Node* node) {
        nodes.erase(node->ownName);
        // The number that became free may be lower than the noted one, so the note goes and the
        // next search starts at 2 again.
        free.erase(baseOf(node->ownName));
    }
};

// Either a value or an object. The flag is needed because a deleted object leaves only an empty
// Weak, which must count as no mark.
struct Node::Mark {
    std::string name;
    Value value;
    Weak<Object> object;
    bool isObject;
    bool holds() const { return isObject ? bool(object) : !value.isNone(); }
};

const ClassInfo& Node::info() {
    // Built on the first call, so it is ready even if a static of another file asks for it before
    // this file's statics are set up.
    static const ClassInfo made = [] {
        ClassInfo info{.name = "Node", .base = &Object::info()};
        info.create = []() -> Object* {
            auto node = new Node;
            adopt(node);
            return node;
        };
        ClassRecord<Node> record(info);
        record.field("priority", &Node::priority, &Node::setPriority);
        return info;
    }();
    return made;
}
static const bool registered = ClassInfo::add(Node::info());

Node::Node() { ++tree().count; }
Node::~Node() { --tree().count; }

// Gives a new node its first owner. release relies on this: it searches the loose list for a node
// without a parent and expects to find it.
void adopt(Node* made) { tree().loose.emplace_back(made); }
void finishBuilding(Node* made) {
    if (!std::exchange(made->wasBuilt, true)) made->onBuilt();
}

// ---- the tree ----

void Node::attach(Node* child, size_t index) {
    // Such a ring would have no owner outside itself, and walks up through `above` would never
    // end.
    if (child == this || child->isAbove(this)) {
        Program::current->log.error("a node can't stand below itself: " + child->treePath());
        return;
    }
    if (child->above == this) return child->moveToIndex(index);
    // Leaves while still linked, so that its callbacks find the old parent and siblings.
    if (child->inTree) child->leaveTree();
    auto owned = child->release();
    // Limited only now, since the callbacks above may have changed the number of children.
    index = std::min(index, below.size());
    // Appending keeps the cached places valid: a fourth child gets 3 and no other moves. Inserting
    // further forward shifts the later ones, so index() must count anew.
    if (index < below.size()) placed = false;
    child->place = uint32_t(index);
    below.insert(below.begin() + long(index), std::move(owned));
    child->above = this;
    giveName(child, child->ownName.empty() ? child->classInfo().name : child->ownName);
    // Takes on the parent's rest state while the child is still outside the tree, so onPresence
    // isn't called here but by enterTree.
    child->updateRest();
    forgetPictured();
    onChildrenChanged();
    if (!inTree) return;
    child->enterTree();
    child->becomeReady();
}

std::unique_ptr<Node> Node::release() {
    auto& owner = above ? above->below : tree().loose;
    // The node to move is usually the newest, so search from the end.
    auto found =
        std::find_if(owner.rbegin(), owner.rend(), [this](auto& node) { return node.get() == this; });
    auto self = std::move(*found);
    // The base of a reverse iterator lies one past its element, so the iterator steps on by one
    // first.
    auto next = owner.erase(std::next(found).base());
    if (above) {
        // The siblings after it have moved up by one. If it was the last, all places still hold.
        if (next != owner.end()) above->placed = false;
        if (above->names) above->names->remove(this);
        above->forgetPictured();
        // The link is cleared before the callback runs, so the parent and the node both already
        // count as separated.
        std::exchange(above, nullptr)->onChildrenChanged();
    }
    return self;
}

void Node::detach() {
    if (!above) return;
    if (inTree) leaveTree();
    // A callback in leaveTree may have detached the node already.
    if (!above) return;
    tree().loose.push_back(release());
    updateRest();
}

void Node::giveTo(Node* parent) { parent->add(this); }

void Node::moveToIndex(size_t index) {
    if (!above) return;
    auto& siblings = above->below;
    size_t from = this->index(), to = std::min(index, siblings.size() - 1);
    if (from == to) return;
    // With A B C D, moving 1 to 3 gives A C D B, and moving 3 to 1 gives A D B C; the others keep
    // their order.
    auto begin = siblings.begin();
    if (from < to)
        std::rotate(begin + long(from), begin + long(from) + 1, begin + long(to) + 1);
    else
        std::rotate(begin + long(to), begin + long(from), begin + long(from) + 1);
    above->placed = false;
    above->forgetPictured();
    above->onChildrenChanged();
    if (inTree) tree().reorder();
}

// Built on demand. A child that draws nothing itself is listed if it has children, as those may
// draw. The reference holds only until the next forgetPictured.
const std::vector<Node*>& Node::picturedChildren() const {
    if (pictured) return *pictured;
    pictured = std::make_unique<std::vector<Node*>>();
    for (auto& child : below)
        if (!child->below.empty() ||
            (child->pictureRole() != PictureRole::None && child->pictureRole() != PictureRole::Place))
            pictured->push_back(child.get());
    return *pictured;
}
// Called when the children have changed. `pictured` lists the children to draw; that of the parent depends on
// whether this node has children.
void Node::forgetPictured() {
    pictured.reset();
    // The size is the one after the change: 1 may mean that the first child came, 0 that the last
    // one went. Only then can the parent's list gain or lose this node.
    if (above && below.size() <= 1) above->pictured.reset();
}

void Node::enterTree() {
    inTree = true;
    tree().enlist(this, ALL_CALLBACKS);
    for (auto& name : ownGroups) tree().groups[name].add(this);
    onPresence();
    onEnter();
    // onEnter may have taken the node out again.
    if (!inTree) return;
    entered();
    // Children that onEnter added have already entered through attach, so they are skipped.
    for (size_t i = 0; inTree && i < below.size(); ++i)
        if (!below[i]->inTree) below[i]->enterTree();
}

void Node::becomeReady() {
    for (size_t i = 0; inTree && i < below.size(); ++i) below[i]->becomeReady();
    // `wasReady` stays set, so a node that leaves and returns gets onEnter again but no second
    // onReady.
    if (inTree && !std::exchange(wasReady, true)) onReady();
}

void Node::leaveTree() {
    for (size_t i = below.size(); i-- > 0;)
        if (i < below.size() && below[i]->inTree) below[i]->leaveTree();
    onLeave();
    leaving();
    // Until here the node is still in its groups and callback lists. If a callback took it out,
    // the inner call has done the rest, and doing it again would strike it twice.
    if (!std::exchange(inTree, false)) return;
    tree().strike(this, ALL_CALLBACKS);
    for (auto& name : ownGroups) tree().groups[name].remove(this);
    onPresence();
}

void Node::free() {
    // The flag keeps the node from being queued twice; freeNow sets the same one.
    if (std::exchange(dying, true)) return;
    tree().dying.push_back(this);
}

void Node::freeNow() {
    Weak<Node> self = this;
    detach();
    auto deafen = [](auto& deafen, Node* node) -> void {
        node->anchor->listens = false;
        for (auto& child : node->below) deafen(deafen, child.get());
    };
    deafen(deafen, this);
    if (!std::exchange(dying, true)) tree().dying.push_back(this);
}

bool Node::isDying() const {
    for (auto node = this; node; node = node->above)
        if (node->dying) return true;
    return false;
}

// Places are renumbered only when asked for after a change. Many changes in a row thus cost one
// pass over the siblings, and later calls just read the number.
size_t Node::index() const {
    if (!above) return 0;
    if (!std::exchange(above->placed, true))
        for (uint32_t i = 0; i < above->below.size(); ++i) above->below[i]->place = i;
    return place;
}

bool Node::isAbove(const Node* other) const {
    for (other = other ? other->above : nullptr; other; other = other->above)
        if (other == this) return true;
    return false;
}

// Lifts the deeper node to the other's depth, then both until they share a parent, and compares
// places there. For "/A/B" and "/C", B is lifted to A, and A and C are compared. A node isn't
// before itself. Nodes of separate trees compare by address, which has no meaning but keeps the
// order consistent.
bool Node::isBefore(const Node* other) const {
    auto depth = [](const Node* node) {
        int levels = 0;
        for (; node->above; node = node->above) ++levels;
        return levels;
    };
    const Node *a = this, *b = other;
    int deepA = depth(a), deepB = depth(b);
    for (int i = deepA; i > deepB; --i) a = a->above;
    for (int i = deepB; i > deepA; --i) b = b->above;
    if (a == b) return deepA < deepB; // one is an ancestor of the other
    while (a->above != b->above) a = a->above, b = b->above;
    return a->above ? a->index() < b->index() : a < b;
}

// ---- names and finding ----

void Node::giveName(Node* child, std::string_view wanted) {
    // The child is already in `below`, but its name isn't settled. If the table held it, it would
    // find its own name taken.
    if (!names && below.size() > MANY_CHILDREN) {
        names = std::make_unique<Names>();
        for (auto& node : below)
            if (node.get() != child) names->add(node.get());
    }
    std::string name(wanted);
    auto taken = [&](const std::string& name) {
        if (names) return names->nodes.contains(name);
        return std::ranges::any_of(below,
                                   [&](auto& node) { return node.get() != child && node->ownName == name; });
    };
    // A second "Tile" becomes "Tile2" and a third "Tile3". A taken "Tile2" keeps its digit and
    // becomes "Tile2_2".
    if (taken(name)) {
        std::string base = baseOf(name).empty() || std::isdigit(static_cast<unsigned char>(name.back()))
                               ? name
                               : baseOf(name);
        int number = 2;
        // A base without a note reads as 0 and is raised to 2. The note is the number last given
        // out, so the search passes it if it is still taken.
        if (names) number = std::max(number, names->free[base]);
        while (taken(numbered(base, number))) ++number;
        if (names) names->free[base] = number;
        name = numbered(base, number);
    }
    child->ownName = name;
    if (names) names->add(child);
}

void Node::setName(std::string_view name) {
    // Without siblings any name will do; attach makes it unique later.
    if (!above) {
        ownName = name;
        return;
    }
    if (name == ownName) return;
    // Must come before the name changes, as the table looks the node up by its old name.
    if (above->names) above->names->remove(this);
    ownName.clear();
    above->giveName(this, name);
}

// Outside the tree the path begins with the topmost node's name and no slash, as in "Level/Map".
std::string Node::treePath() const {
    if (!above) return inTree ? "/" : ownName; // paths leave out the root's name
    std::string front = above->treePath();
    return front + (front.ends_with('/') ? "" : "/") + ownName;
}

Node* Node::findNamed(std::string_view name) const {
    if (names) {
        auto found = names->nodes.find(std::string(name));
        return found == names->nodes.end() ? nullptr : found->second;
    }
    for (auto& node : below)
        if (node->ownName == name) return node.get();
    return nullptr;
}

// Takes one part at a time: "A/B" leaves "B", then nothing. Empty parts and "." stay at the same
// node, so an empty path gives the node itself and "/" the root. Going above the root gives null.
Node* Node::findChild(std::string_view path) const {
    auto node = const_cast<Node*>(this);
    if (path.starts_with('/')) {
        node = tree().root();
        path.remove_prefix(1);
    }
    while (node && !path.empty()) {
        auto part = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), part.size() + 1));
        if (part == "..")
            node = node->above;
        else if (part != "." && !part.empty())
            node = node->findNamed(part);
    }
    return node;
}

// Goes depth first: everything below a child is searched before its next sibling.
Node* Node::findBelow(std::string_view name) const {
    for (auto& node : below) {
        if (matches(node->ownName, name)) return node.get();
        if (Node* found = node->findBelow(name)) return found;
    }
    return nullptr;
}

// Without a scene file on the way up, it settles for the topmost node below the tree's root.
Node* Node::sceneRoot() const {
    auto node = const_cast<Node*>(this);
    while (!node->file && node->above && node->above != tree().root()) node = node->above;
    return node;
}
std::string Node::scenePath() const { return file ? *file : std::string(); }

// ---- groups and marks ----

void Node::join(std::string_view group) {
    if (isIn(group)) return;
    ownGroups.emplace_back(group);
    if (inTree) tree().groups[ownGroups.back()].add(this);
}
void Node::quit(std::string_view group) {
    // Backwards, so that erasing doesn't skip a group. The tree's group is updated first, while
    // the name still exists.
    for (size_t i = ownGroups.size(); i-- > 0;) {
        if (!matches(ownGroups[i], group)) continue;
        if (inTree) tree().groups[ownGroups[i]].remove(this);
        ownGroups.erase(ownGroups.begin() + long(i));
    }
}
bool Node::isIn(std::string_view group) const {
    return std::ranges::find(ownGroups, group) != ownGroups.end();
}

const Node::Mark* Node::findMark(std::string_view name) const {
    if (marks)
        for (auto& mark : *marks)
            if (mark.name == name) return &mark;
    return nullptr;
}
void Node::setMark(std::string_view name, Value value) {
    removeMark(name);
    if (!marks) marks = std::make_unique<std::vector<Mark>>();
    marks->push_back({std::string(name), std::move(value), {}, false});
}
void Node::setMark(std::string_view name, Object* object) {
    removeMark(name);
    if (!marks) marks = std::make_unique<std::vector<Mark>>();
    marks->push_back({std::string(name), {}, object, true});
}
// An object's mark gives none here; only markedObject reads it.
Value Node::mark(std::string_view name) const {
    auto mark = findMark(name);
    return mark ? mark->value : Value();
}
Object* Node::markedObject(std::string_view name) const {
    auto mark = findMark(name);
    return mark ? mark->object.get() : nullptr;
}
bool Node::hasMark(std::string_view name) const {
    auto mark = findMark(name);
    return mark && mark->holds();
}
void Node::removeMark(std::string_view name) {
    if (marks) std::erase_if(*marks, [name](auto& mark) { return mark.name == name; });
}

// 0 means unset, so the nearest node with a number decides.
int Node::authority() const {
    for (auto node = this; node; node = node->above)
        if (node->ownAuthority) return node->ownAuthority;
    return 1;
}

// ---- time and switches ----

void Node::later(std::function<void()> call) { tree().calls.push_back({this, std::move(call)}); }
void Node::after(double seconds, std::function<void()> call) {
    tree().timed.push_back({this, seconds, std::move(call)});
}
// The tree owns the tween through a pointer, so the reference stays good when the list grows.
Tween& Node::tween() { return *tree().tweens.emplace_back(std::make_unique<Tween>(this)); }

void Node::setPriority(int priority) {
    if (std::exchange(ownPriority, priority) != priority && inTree) tree().reorder();
}
void Node::setStepping(bool on) { switchCallback(ON_STEP, on); }
void Node::setFraming(bool on) { switchCallback(ON_FRAME, on); }
// Expects a single bit: the first check makes sure that flipping it goes the right way. In both
// calls to the tree the bit is clear, so the callback still or again counts as on.
void Node::switchCallback(uint32_t callback, bool on) {
    if (on == !(switchedOff & callback)) return;
    if (inTree && !on) tree().strike(this, callback);
    switchedOff ^= callback;
    if (inTree && on) tree().enlist(this, callback);
}

void Node::setResting(bool value) { rest(IS_AWAY, value); }
void Node::rest(uint8_t how, bool on) {
    rests = on ? rests | how : rests & ~how;
    if (inTree) ++Program::current->room<RestChanges>().count;
    updateRest();
}
// A parent with 3 (still and away) passes on only 2 to a node that stays awake: being away can't
// be refused. The node's own switches count in any case. If the result is unchanged, nothing below
// can change either, so the walk ends.
void Node::updateRest() {
    uint8_t fromAbove = above ? above->resting : 0;
    if (rests & STAYS_AWAKE) fromAbove &= IS_AWAY;
    uint8_t now = fromAbove | (rests & (STANDS_STILL | IS_AWAY)), before = std::exchange(resting, now);
    if (now == before) return;
    if (inTree && (now ^ before) & IS_AWAY) onPresence();
    restChanged();
    for (size_t i = 0; i < below.size(); ++i) below[i]->updateRest();
}
