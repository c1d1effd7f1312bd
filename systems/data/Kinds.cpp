/*
 * Looks up a field in a gadget record's `more`; an unknown id gives an empty Value.
 */
#include "systems/data/Kinds.h"
#include "systems/data/Data.h"

Value traitOf(std::string_view id, std::string_view field) {
    auto record = Data->find(Data->gadgets, id);
    return record ? record->more.get(field) : Value();
}
