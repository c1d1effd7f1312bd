/*
 * Answers takers' questions about the parent drop, which it looks up anew at each call instead of
 * keeping a pointer.
 */
#include "content/drop/DropEnterTrigger.h"
#include "content/drop/Drop.h"

REGISTER(DropEnterTrigger, c) {}

Drop* DropEnterTrigger::getDeliverableDrop(std::string_view type) const {
    auto drop = as<Drop>(parent());
    return drop && !drop->absorbed && !drop->independent && drop->type == type ? drop : nullptr;
}
bool DropEnterTrigger::canBeDelivered() const {
    auto drop = as<Drop>(parent());
    return drop && drop->canFocusCarry();
}
