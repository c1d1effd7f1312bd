/*
 * Ties a node to an operation with its arguments, checks them against the class record on
 * creation, and hands the call to the net to run or send. A call that fails the check is logged
 * and loses its operation, so its name is empty.
 */
#include "engine/net/Call.h"
#include "engine/net/Net.h"

// `node` may not be null, as its class record is read at once.
Call::Call(Node* node, std::string_view operation, std::vector<Value> arguments)
    : Call(node, node->classInfo().operation(operation), std::move(arguments)) {}

Call::Call(Node* node, const ClassInfo::Operation* operation, std::vector<Value> arguments)
    : target(node), operation(operation), given(std::move(arguments)) {
    // The count is compared first, so that `accepts` isn't asked about arguments beyond the
    // declared ones.
    bool fits = operation && operation->arguments == given.size();
    for (size_t i = 0; fits && i < given.size(); ++i) fits = operation->accepts(given[i], i);
    if (fits) return;
    Program::current->log.error(std::string(node->classInfo().name) +
                                " declares no such call: " + std::string(operation ? operation->name : "?"));
    this->operation = nullptr;
}

std::string_view Call::name() const { return operation ? operation->name : std::string_view(); }

void Call::here() const { net().runHere(*this); }
void Call::to(std::span<const int> peers) const { net().send(*this, peers); }
void Call::to(int peer) const { net().send(*this, {&peer, 1}); }
void Call::toHost() const { to(HOST); }
void Call::toAll() const { to(net().peers()); }
void Call::hereAndAll() const {
    auto all = net().peers();
    all.insert(all.begin(), net().ownId());
    to(all);
}
