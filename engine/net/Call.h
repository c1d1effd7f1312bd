// A remote call: an operation of a node with its arguments. It runs here, or on another peer on the node with
// the same path.
//
//   remote(this, &Drops::requestPickup, uid, player).toHost();    // runs here if this is the host
//   remote(this, &Drops::dropFromAll, uid).hereAndAll();          // here first, then everywhere
//   remote(map, &Map::setTileHealth, cell, health).to(Network->peersIn(LEVEL_STAGE_SYNC));
//
// The class record says which operations may come from outside, from whom, and how they travel. `Unreliable`
// calls may be late or lost.
//
//   c.remote("request_pickup", &Drops::requestPickup, FromMember).accepts(usualLimit, sendersPlayer)
//    .remote("drop_from_all", &Drops::dropFromAll, FromHost);
//
// Net checks all of that before the operation runs, see Limits.h.
//
// Reliable calls of one sender arrive in order, also for different nodes. The receiver drops a call if it has
// no such node. With hereAndAll the operation runs here first. So if it makes remote calls itself, these are
// sent before the call that started it; where that matters, make them in `later`.
#pragma once
#include "engine/scene/Node.h"

class Call {
public:
    Call(Node* node, std::string_view operation, std::vector<Value> arguments = {});
    Call(Node* node, const ClassInfo::Operation* operation, std::vector<Value> arguments);

    void here() const;
    void to(int peer) const; // runs here if `peer` is this program's id
    void to(std::span<const int> peers) const;
    void toHost() const;
    void toAll() const; // all other peers
    void hereAndAll() const;

    Node* node() const { return target; }
    std::string_view name() const;
    const std::vector<Value>& arguments() const { return given; }

private:
    friend class Net;
    Weak<Node> target;
    const ClassInfo::Operation* operation;
    std::vector<Value> given;
};

// The arguments are converted as in a plain C++ call.
template <class T, class C, class... Wanted, class... Given>
Call remote(T* node, void (C::*method)(Wanted...), Given&&... given) {
    static_assert(std::derived_from<T, C>);
    static_assert(sizeof...(Wanted) == sizeof...(Given), "as many arguments as the operation takes");
    auto value = []<class Type>(std::type_identity<Type>, std::decay_t<Type> plain) {
        return Value(std::move(plain));
    };
    return Call(node, node->classInfo().operation(MethodKey(method)),
                {value(std::type_identity<Wanted>(), std::forward<Given>(given))...});
}
