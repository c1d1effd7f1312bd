/*
 * Links a node to the physics through its `presence`, which exists only while the node takes part.
 * Changes of place, form or layers go to the space through it; without one they stay in the node
 * alone. The file also translates layer sets between bit masks and the lists in scene files.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"
#include <algorithm>

REGISTER(Collider, c) {
    c.field("layers", &Collider::layerSet, &Collider::setLayerSet)
        .field("mask", &Collider::maskSet, &Collider::setMaskSet);
}

Collider::Collider() = default;
// Defined here because the header only declares Presence, and the unique_ptr needs the whole type
// to delete it.
Collider::~Collider() = default;

void Collider::onPresence() {
    bool takesPart = isInTree() && !isAway();
    if (takesPart == bool(presence)) return;
    takesPart ? physics().space().enter(*this) : presence->space.leave(*this);
}

void Collider::onPlaced() {
    if (!presence) return;
    presence->glide(position(), rotation());
    presence->space.spotChanged(*presence);
}

void Collider::shapesChanged() {
    if (presence) presence->space.formChanged(*presence);
}

void Collider::showAtOnce() {
    if (presence) presence->movedIn = 0;
}
Transform Collider::shownTransform(double share) const {
    // Only a collider that moved in the current step is shown between two places: from x 0 to 100,
    // a share of 0.25 shows 25. The scale isn't blended.
    if (!presence || presence->movedIn != Program::current->steps) return transform();
    const Presence& p = *presence;
    return Transform(p.from.lerp(p.at, share), lerpAngle(p.fromAngle, p.angle, share), scale());
}

Rect Collider::bounds() const {
    if (!presence) return {};
    // Must come before the box is read, so that pending changes are in it.
    presence->space.refresh();
    return presence->box;
}

// ---- layers ----

// The number of a layer; 0 if there is no such layer.
static int layerOf(const Value& entry) {
    // Numbers outside 1 to 32 have no bit and give 0, which `fits` takes as a refusal.
    if (!entry.isText()) return entry.isWhole() && layerBit(entry.as<int>()) ? entry.as<int>() : 0;
    for (auto& [name, layer] : physics().layerNames)
        if (entry.text() == name) return layer;
    return 0;
}
LayerSet::operator Value() const {
    List numbers;
    for (int layer = 1; layer <= 32; ++layer)
        if (bits & layerBit(layer)) numbers.push(layer);
    return numbers;
}
template <> LayerSet Value::as<LayerSet>() const {
    LayerSet found;
    // An unknown entry adds no bit and a repeated one changes nothing: [1, 3, 3] gives 1 | 4 = 5.
    for (auto& entry : list()) found.bits |= layerBit(layerOf(entry));
    return found;
}
template <> bool fits<LayerSet>(const Value& value) {
    return value.isList() && std::ranges::all_of(value.list(), layerOf);
}

void Collider::setLayers(uint32_t bits) {
    if (std::exchange(ownLayers, bits) != bits) onLayersChanged();
}
void Collider::setMask(uint32_t bits) {
    if (std::exchange(ownMask, bits) != bits) onLayersChanged();
}
void Collider::setOnLayer(int layer, bool on) {
    // A layer outside 1 to 32 has no bit, so the mask stays the same and nobody is told.
    setLayers(on ? ownLayers | layerBit(layer) : ownLayers & ~layerBit(layer));
}
void Collider::setMasksLayer(int layer, bool on) {
    setMask(on ? ownMask | layerBit(layer) : ownMask & ~layerBit(layer));
}
void Collider::onLayersChanged() {
    if (presence) presence->space.layersChanged(*presence);
}
