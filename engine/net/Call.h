// An operation of a node with its arguments as one value: it runs here or on the node at the same path of
// another peer.
//
//   remote(this, &Drops::remoteTake, dropId).toHost();            // runs here if this is the host
//   remote(this, &Walker::die, cause).hereAndAll();               // here first, then everywhere
//   remote(map, &Map::crack, cell).to(Network->peersIn(LEVEL_STAGE_SYNC));
//
// The class record says which operations may come from outside, from whom, and how they travel:
//
//   c.remote("remoteTake", &Drops::remoteTake, FromMember)
//    .remote("die", &Walker::die, FromHost)
//    .remote("remoteMove", &Walker::remoteMove, FromOwner | Unreliable).accepts(within(500));
//
// Net checks all of that before the operation runs, see Limits.h.
//
// Reliable calls of one sender arrive in order over all nodes. A call for which the receiver has no node is
// dropped there, so call a node that stands. What runs inside a "here" leaves before the call around it;
// where that matters, make it with `later`.
#pragma once
#include "engine/scene/Node.h"

class Call {
public:
    Call(Node* node, std::string_view operation, std::vector<Value> arguments = {});
    Call(Node* node, const ClassInfo::Operation* operation, std::vector<Value> arguments);

    void here() const;
    void to(int peer) const; // the own id runs it here
    void to(std::span<const int> peers) const;
    void toHost() const;
    void toAll() const; // all others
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

// The arguments convert as in a plain call.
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
