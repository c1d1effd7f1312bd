// The part of the artillery that shows where shots will go: the arc of a grenade with its landing place, and
// the sight of the guns.
#include "content/monster/Monster.h"
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/MortarBarrel.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayNode.h"
#include "engine/render/Line.h"
#include "engine/scene/Path.h"

namespace {
constexpr double AIM_LINE_LENGTH = 750;
constexpr double POINT_SPACING = 10; // pixels between points of the drawn arc
// The flight time between two computed points of the arc. Near the ground the points are closer together.
constexpr double FLIGHT_STEP_SECONDS = 0.05, FINE_STEP_SECONDS = 0.02;
constexpr double FINE_BELOW_Y = 30, ENDS_BELOW_Y = 60;
constexpr size_t MOST_POINTS = 400; // a limit, as grenades without gravity would never land
constexpr int GROUND_LAYER = 25;
} // namespace

void Artillery::hideAimLines() {
    mortarAimLine->hide();
    gunAimLine->hide();
    target->hide();
}

// ---- the arc ----

std::vector<Vec2> Artillery::predictShot() const {
    Vec2 velocity = Vec2(0, -getGrenadeVelocity()).rotated(joint->rotation());
    Vec2 at = prediction->toLocal(mortar->getSpawnPoint());
    double gravity = value(".artillery.grenadegravity");
    std::vector<Vec2> points{at};
    while (at.y <= ENDS_BELOW_Y && points.size() < MOST_POINTS) {
        double step = at.y > FINE_BELOW_Y ? FINE_STEP_SECONDS : FLIGHT_STEP_SECONDS;
        velocity.y += float(step * gravity);
        points.push_back(at += velocity * step);
    }
    return points;
}

void Artillery::updateMortarAimLine() {
    bool charging = mortarChargeProgression > 0 && (mortarPressedValue > 0 || mortarShotsLeft > 0);
    mortarAimLine->setOpacity(charging ? 1 : mortarCooldown > 0 ? 0 : 0.6);

    std::vector<Curve::Point> flight;
    for (Vec2 point : predictShot()) flight.push_back({point});
    static_cast<Curve&>(prediction->curve.own()) = Curve(std::move(flight), POINT_SPACING);
    auto& points = mortarAimLine->points = prediction->curve->bakedPoints();

    Transform world = prediction->globalTransform();
    Ray ray{.mask = layerBit(GROUND_LAYER), .areas = true};
    bool lands = false;
    for (size_t i = 1; i < points.size() && !lands; ++i) {
        ray.from = world.toOuter(points[i - 1]);
        ray.to = world.toOuter(points[i]);
        auto hit = physics().cast(ray);
        if (!hit) continue;
        lands = true;
        target->setGlobalPosition(hit.point);
        target->setGlobalRotation(hit.normal.angle() + PI / 2);
        points.resize(i + 1);
    }
    target->setVisible(lands && mortarAimLine->isVisible());
    target->setOpacity(mortarAimLine->opacity());
    mortarAimLine->ownMaterial().set("way", mortarAimLine->length());
}

// ---- the sight ----

void Artillery::updateGunAimLine() {
    double length = AIM_LINE_LENGTH;
    if (Collider* seen = gunRay->object()) {
        length = std::min(length, gunRay->globalPosition().distanceTo(gunRay->point()));
        if (auto monster = seen->isIn("monster") ? as<Monster>(seen) : nullptr) monster->aim();
    }
    gunAimLine->setVisible(mortarAimLine->isVisible()); // the sight may have been bought during this battle
    gunAimLine->points = {{}, {0, -length}};
    auto mark = gunAimLine->child<Node2D>("LaserTarget");
    mark->setVisible(length < AIM_LINE_LENGTH);
    mark->setPosition({0, -length});
    gunAimLine->ownMaterial().set("way", length);
}
