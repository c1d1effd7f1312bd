#include "content/kolv/CracksOverlay.h"
#include "content/kolv/Kolv.h"
#include "engine/render/Copies.h"
#include "engine/render/Sprite.h"
#include "engine/render/View.h"

REGISTER(CracksOverlay, c) {}

namespace {
constexpr double HEALED_SIZE = 0.1;
// The higher this value, the smaller the area in which a hit shows cracks. It is meant for a hit that takes
// 1 % of the health; for one that takes 2 % it is halved, and so on.
constexpr double SHARPNESS_PER_PERCENT = 20;
constexpr double SAME_CRACK_DISTANCE = 4;
} // namespace

void CracksOverlay::onBuilt() {
    mask = child<View>("Mask");
    marks = child<Copies>("Mask/Marks");
    hull = child<Sprite>("Cracks");
    hull->ownMaterial().set("mask", Weak<View>(mask));
}
void CracksOverlay::onReady() {
    kolv = ancestor<Kolv>();
    if (kolv && !kolv->teamId.empty())
        Data->follow(this, kolv->teamId + ".kolv.health", &CracksOverlay::setHealth);
    mask->draws = View::Draws::Once;
}
double CracksOverlay::maxHealth() const { return Data->real(kolv->teamId, ".kolv.maxhealth"); }

// Adds a crack. A hit beside an older crack strengthens that one instead.
void CracksOverlay::hit(Vec2 position, double damage) {
    double percent = maxHealth() > 0 ? 100 * damage / maxHealth() : 0;
    Vec2 place = hull->toLocal(position) + hull->size() / 2;
    auto old = std::ranges::find_if(
        cracks, [&](auto& crack) { return crack.position.distanceTo(place) < SAME_CRACK_DISTANCE; });
    if (old != cracks.end()) {
        if (old->power > 0)
            old->power = SHARPNESS_PER_PERCENT / (SHARPNESS_PER_PERCENT / old->power + percent);
    } else if (cracks.size() < MOST_CRACKS)
        cracks.push_back({.position = place, .power = percent == 0 ? 0 : SHARPNESS_PER_PERCENT / percent});
    paintMask();
}

void CracksOverlay::setHealth(double health, double before) {
    double whole = maxHealth();
    if (before != 0 && health > before) heal(before, health);
    if (whole > 0) hull->ownMaterial().set("damage", 1 - health / whole);
    hull->setVisible(health < whole);
}

// Shrinks all cracks by the share of the missing health that has been restored.
void CracksOverlay::heal(double oldHealth, double newHealth) {
    double whole = maxHealth(), left = newHealth >= whole ? 0 : (whole - newHealth) / (whole - oldHealth);
    for (auto& crack : cracks) crack.size *= left;
    std::erase_if(cracks, [](auto& crack) { return crack.size <= HEALED_SIZE; });
    paintMask();
}

void CracksOverlay::paintMask() {
    marks->copies.clear();
    for (auto& crack : cracks)
        marks->copies.push_back(
            {Transform(crack.position, 0, Vec2::ONE * crack.size), {crack.power, 0, 0, 1}});
    mask->draws = View::Draws::Once;
}
