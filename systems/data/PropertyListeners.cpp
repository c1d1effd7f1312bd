/*
 * Keeps a list of entries for each key and calls them when a property is written or an event is
 * sent. Followers and listeners share these lists, but followers also get the present value when
 * their node enters the tree, while listeners hear the single writes. A running call holds a
 * snapshot of its list, and changes go to a copy, so callbacks may register or remove entries.
 * Entries of nodes that are gone are erased at the end of the next notification for their key.
 */
#include "systems/data/PropertyListeners.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "systems/logger/Logger.h"
#include <algorithm>

REGISTER(PropertyListeners, c) {}

// Returns a list that nobody else is iterating. A use count above 1 means that a notification
// holds it as a snapshot: that one goes on with the old vector, and the copy takes its place in
// the table.
std::vector<PropertyListeners::Entry>& PropertyListeners::changeable(Entries& list) {
    if (!list)
        list = std::make_shared<std::vector<Entry>>();
    else if (list.use_count() > 1)
        list = std::make_shared<std::vector<Entry>>(*list);
    return *list;
}
template <class Test> void PropertyListeners::drop(Test test) {
    // Searches before calling changeable, so that lists without a match are neither copied nor
    // touched.
    for (auto [key, list] : lists)
        if (list && std::ranges::any_of(*list, test)) std::erase_if(changeable(list), test);
}

// ---- following ----

void PropertyListeners::addFollower(Node* node, Key key, const Method& method, Take take) {
    auto& known = lists.at(key);
    auto& list = changeable(known.value);
    // Testing take leaves out the entries made by listen, which may belong to the same node.
    auto isSame = [&](auto& entry) {
        return entry.node.get() == node && entry.take && entry.method == method;
    };
    auto entry = std::ranges::find_if(list, isSame);
    if (entry == list.end()) entry = list.insert(list.end(), {.node = node, .method = method});
    // Following again with the same method replaces the call, so the arguments given last count.
    entry->take = std::make_shared<const Take>(std::move(take));
    // One connection serves all keys that the node follows. A second one would tell each of them
    // twice.
    if (!node->entered.isConnected(this))
        node->entered.connect(this, [this, node] {
            for (auto [key, list] : lists) tell(key, list, node);
        });
    // The callback may change this list and so move or free the entry; the shared pointer keeps
    // the function alive until it returns.
    if (auto told = entry->take; auto value = present(key)) (*told)(Value(*value), {});
}
void PropertyListeners::tellFollowers() {
    for (auto [key, list] : lists) tell(key, list);
}
void PropertyListeners::tell(const std::string& key, const Entries& list, const Node* only) {
    if (!list) return;
    Entries snapshot = list;
    // The value is looked up for each entry, as an earlier callback may have written or removed
    // the property.
    for (auto& entry : *snapshot)
        if (entry.take && entry.node && entry.node->isInTree() && (!only || entry.node.get() == only))
            if (auto value = present(key)) (*entry.take)(Value(*value), {});
}

// ---- listening ----

void PropertyListeners::listen(PropertyListener* listener, Key key, bool immediateCallback) {
    // A listener must also be a Node, as its entry lives and ends with the node.
    auto node = as<Node>(listener);
    auto& known = lists.at(key);
    auto& list = changeable(known.value);
    // A node that was moved in the tree registers again: reuse its entry, or it would be called twice.
    auto moved =
        std::ranges::find_if(list, [=](auto& entry) { return entry.listener == listener && entry.left; });
    // Clearing the mark saves the entry from the deferred removal in onLeft, which drops only
    // entries that are still marked.
    if (moved != list.end())
        moved->left = false;
    else if (GameWorld->dataDebug && isListening(listener, key))
        return Logger->error("adding listener who is already listening", "Data.listen",
                             Dict{{"listener", node->name()}, {"property", key}});
    else
        list.push_back({.node = node, .listener = listener});
    if (!node->leaving.isConnected(this))
        node->leaving.connect(this, [this, listener, node] { onLeft(listener, node); });
    if (auto value = immediateCallback ? present(key) : nullptr)
        listener->propertyChanged(known.key, {}, Value(*value));
}

// A node leaves the tree both when it is moved and when it is taken out, and at this moment the
// two look alike. So its entries are only marked, and the deferred call decides: if the node is
// back in the tree, the marks are cleared, otherwise the marked entries are dropped.
void PropertyListeners::onLeft(PropertyListener* listener, Node* node) {
    auto isItsOwn = [=](const Entry& entry) { return entry.listener == listener; };
    // If the node is being deleted, its listener is dropped at once, as another event may come before the
    // deletion.
    if (node->isDying()) return drop(isItsOwn);
    for (auto [key, list] : lists)
        if (list && std::ranges::any_of(*list, isItsOwn))
            for (auto& entry : changeable(list)) entry.left |= isItsOwn(entry);
    // The node may be deleted before this runs, so it is held weakly, and the listener is only
    // compared, not called.
    later([this, listener, kept = Weak<Node>(node)] {
        if (!kept || !kept->isInTree())
            return drop([=](const Entry& entry) { return entry.listener == listener && entry.left; });
        for (auto [key, list] : lists)
            for (size_t i = 0; list && i < list->size(); ++i)
                if ((*list)[i].listener == listener && (*list)[i].left) changeable(list)[i].left = false;
    });
}

bool PropertyListeners::isListening(PropertyListener* listener, Key key) const {
    auto list = lists.find(key);
    return list && *list &&
           std::ranges::any_of(**list, [=](auto& entry) { return entry.listener == listener; });
}
void PropertyListeners::unlisten(PropertyListener* listener, Key key) {
    // Deferred, so the entry is still there for the rest of the present call.
    if (isListening(listener, key))
        return later([this, listener, key = std::string(key)] { removeOne(listener, key); });
    Logger->error("removing listener who is not listening", "Data.unlisten",
                  Dict{{"listener", as<Node>(listener)->name()}, {"property", key}});
}
// Queues one removal for each entry, as removeOne erases just one: a listener registered twice for
// a key needs two.
void PropertyListeners::unlistenAll(PropertyListener* listener) {
    for (auto [key, list] : lists)
        for (size_t i = 0; list && i < list->size(); ++i)
            if ((*list)[i].listener == listener)
                later([this, listener, key = std::string(key)] { removeOne(listener, key); });
}
void PropertyListeners::removeOne(PropertyListener* listener, const std::string& key) {
    // Checks again, as the entry may have gone since the call was queued, for example through
    // clearListeners.
    if (!isListening(listener, key)) return;
    auto& list = changeable(*lists.find(key));
    list.erase(std::ranges::find_if(list, [=](auto& entry) { return entry.listener == listener; }));
}
void PropertyListeners::clearListeners() { lists.clear(); }

// ---- calling them ----

void PropertyListeners::notify(const std::string& key, const Value& oldValue, const Value& newValue,
                               bool isEvent) {
    Entries* known = lists.find(key);
    if (!known || !*known || (*known)->empty()) return;
    // Entries added by a callback are first called at the next write, and those removed meanwhile
    // are still called in this round unless their node is dying.
    Entries snapshot = *known;
    bool holes = false;
    for (auto& entry : *snapshot) {
        // Comes before any use of the listener, whose pointer is no longer valid once its node is
        // freed.
        if (!entry.node || entry.node->isDying()) {
            holes = true;
            // Followers end with their node, but a listener must be removed before its node is deleted.
            if (entry.node || entry.take) continue;
            if (isEvent || GameWorld->dataDebug)
                Logger->error("listener was freed without unlistening", isEvent ? "Data.event" : "Data.apply",
                              Dict{{isEvent ? "eventId" : "property", key}});
        } else if (entry.listener)
            entry.listener->propertyChanged(key, oldValue, newValue);
        else if (entry.node->isInTree())
            (*entry.take)(newValue, oldValue);
    }
    // Releases the snapshot first; otherwise changeable would copy the list because of it.
    snapshot.reset();
    if (!holes) return;
    // Looks the key up again, as callbacks may have changed or cleared the table since the first
    // lookup.
    if (Entries* now = lists.find(key); now && *now)
        std::erase_if(changeable(*now), [](auto& entry) { return !entry.node || entry.node->isDying(); });
}
