#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"

REGISTER(Collider, c) {
    c.field("layers", &Collider::ownLayerNumbers, &Collider::setLayerNumbers)
        .field("mask", &Collider::ownMaskNumbers, &Collider::setMaskNumbers);
}

Collider::Collider() = default;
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
    if (!presence || presence->movedIn != Program::current->steps) return transform();
    const Presence& p = *presence;
    return Transform(p.from.lerp(p.at, share), lerpAngle(p.fromAngle, p.angle, share), scale());
}

Rect Collider::bounds() const {
    if (!presence) return {};
    presence->space.refresh();
    return presence->box;
}

// ---- layers ----

std::vector<int> layerNumbers(uint32_t bits) {
    std::vector<int> numbers;
    for (int layer = 1; layer <= 32; ++layer)
        if (bits & layerBit(layer)) numbers.push_back(layer);
    return numbers;
}
uint32_t layerBits(const std::vector<int>& numbers) {
    uint32_t bits = 0;
    for (int layer : numbers) bits |= layerBit(layer);
    return bits;
}

void Collider::setLayers(uint32_t bits) {
    if (std::exchange(ownLayers, bits) != bits) onLayersChanged();
}
void Collider::setMask(uint32_t bits) {
    if (std::exchange(ownMask, bits) != bits) onLayersChanged();
}
void Collider::setOnLayer(int layer, bool on) {
    setLayers(on ? ownLayers | layerBit(layer) : ownLayers & ~layerBit(layer));
}
void Collider::setMasksLayer(int layer, bool on) {
    setMask(on ? ownMask | layerBit(layer) : ownMask & ~layerBit(layer));
}
void Collider::onLayersChanged() {
    if (presence) presence->space.layersChanged(*presence);
}
