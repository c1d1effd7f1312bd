/*
 * Registers the fields that drawn nodes share and passes dynamic fields on to the material, so
 * that its inputs can be read and set by name.
 */
#include "engine/render/Drawn.h"

REGISTER(Drawn, c) {
    c.field("material", &Drawn::material, &Drawn::setMaterial)
        .field("usesParentMaterial", &Drawn::usesParentMaterial, &Drawn::setUsesParentMaterial)
        .choice("filter", &Drawn::filter, {"inherit", "nearest", "linear"});
}

bool Drawn::hasDynamicField(std::string_view name) const { return look && look->hasInput(name); }
// Without a material there are no such fields, and the value is empty.
Value Drawn::getDynamicField(std::string_view name) const { return look ? look->value(name) : Value(); }
void Drawn::setDynamicField(std::string_view name, const Value& value) {
    ownMaterial().setValue(name, value);
}
