// Calls nodes at each write of a property and each event, in order of registration, before the write returns.
//
// Use `follow` if a property is the state of a node; name the operation that sets it:
//   Data->follow(this, teamId + ".shield.stage", &ShieldBattery::setStage);
// Use `listen` for orders and single changes, such as a repair or a delivery.
#pragma once
#include "engine/scene/Node.h"
#include "systems/data/KeyTable.h"
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <tuple>

// Base of nodes that use `listen`. They get keys in lower case; the old value is none if there wasn't any.
struct PropertyListener {
    virtual ~PropertyListener() = default;
    virtual void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) = 0;
};

class PropertyListeners : public Node {
    NODE(PropertyListeners, Node)
public:
    using Key = std::string_view;

    // Calls `take` with the arguments given here, then the new value and, if `take` wants it, the old one,
    // all converted to its types. It is called at once, at each write, whenever the node enters the tree, and
    // once a client has got a full copy, but never while the property is missing. Following ends with the
    // node and rests while the node is outside the tree. Following twice counts once.
    template <class T, class Base, class... Taken, class... Given>
        requires std::derived_from<T, Base>
    void follow(T* node, Key key, void (Base::*take)(Taken...), Given... given) {
        constexpr size_t GIVEN = sizeof...(Given), HEARD = sizeof...(Taken) - GIVEN;
        static_assert(sizeof...(Taken) >= GIVEN && HEARD <= 2,
                      "behind what is given come the new and the old value");
        Method method{};
        std::memcpy(method.data(), &take, sizeof take);
        addFollower(node, key, method, [=](const Value& now, const Value& before) {
            [&]<size_t... G, size_t... H>(std::index_sequence<G...>, std::index_sequence<H...>) {
                std::tuple all(given...);
                (node->*take)(
                    std::get<G>(all)...,
                    (H == 0 ? now : before)
                        .template as<
                            std::remove_cvref_t<std::tuple_element_t<GIVEN + H, std::tuple<Taken...>>>>()...);
            }(std::make_index_sequence<GIVEN>(), std::make_index_sequence<HEARD>());
        });
    }

    // Calls the listener until it leaves the tree. A node that moves to another parent stays registered.
    void listen(PropertyListener* listener, Key key, bool immediateCallback = false);
    bool isListening(PropertyListener* listener, Key key) const;
    // After `unlisten` or `unlistenAll`, the listener may still be called until the next deferred calls run.
    void unlisten(PropertyListener* listener, Key key);
    void unlistenAll(PropertyListener* listener);
    void clearListeners(); // also removes the followers

protected:
    virtual const Value* present(Key key) const = 0; // nullptr if the property doesn't exist
    void notify(const std::string& key, const Value& oldValue, const Value& newValue, bool isEvent = false);
    void tellFollowers(); // calls all followers with the present values

private:
    using Take = std::function<void(const Value& now, const Value& before)>;
    // The bytes of a pointer to a member function, so that pointers of different types can be compared.
    using Method = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Entry {
        Weak<Node> node;
        PropertyListener* listener = nullptr; // set if `node` uses `listen`; nullptr if it uses `follow`
        Method method{};
        std::shared_ptr<const Take> take{};
        bool left = false; // the node has left the tree, perhaps only to move to another parent
    };
    // Running notifications share this list, so copy it before changing it.
    using Entries = std::shared_ptr<std::vector<Entry>>;

    static std::vector<Entry>& changeable(Entries& list);
    template <class Test> void drop(Test test);
    void addFollower(Node* node, Key key, const Method& method, Take take);
    void tell(const std::string& key, const Entries& list, const Node* only = nullptr);
    void onLeft(PropertyListener* listener, Node* node);
    void removeOne(PropertyListener* listener, const std::string& key);

    KeyTable<Entries> lists;
};
