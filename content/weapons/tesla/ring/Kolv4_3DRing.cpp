#include "content/weapons/tesla/ring/Kolv4_3DRing.h"
#include "content/kolv/Kolv.h"
#include "engine/math/Easing.h"
#include "engine/render/Copies.h"
#include "systems/style/Style.h"

REGISTER(Kolv4_3DRing, c) { c.field("front", &Kolv4_3DRing::front); }

namespace {
// Heights are given in units of 14 pixels, and rounded to HEIGHT_STEP, which is one pixel.
constexpr double PIXELS_PER_UNIT = 14, HEIGHT_STEP = 0.07, TURN_STEP_RADIANS = 0.02;
// The start takes longer, as the cap over the rings opens first.
constexpr double START_DELAY_SECONDS = 0.8, END_DELAY_SECONDS = 0.3;
// CIRCLE_FLATNESS: height of a circle seen from the side, as a share of its width.
constexpr double RAISED_HEIGHT = 1.4, LOWEST_VISIBLE_HEIGHT = 0.1, CIRCLE_FLATNESS = 0.3;
// Gaps between the two halves of the ring that shows the perfect moment.
constexpr double WIDE_GAP = 1.1, CLOSED_GAP = 0.35;
struct Ring {
    double radius, rest; // radius in pixels; resting height in units of PIXELS_PER_UNIT
};
constexpr Ring RINGS[] = {{15, 0.5}, {20, 0}, {15, -0.5}};
constexpr double PERFECT_RADIUS = 11, LINK_LENGTH = 5; // pixels
} // namespace

void Kolv4_3DRing::onBuilt() {
    rings = child<Copies>("RingCenter"), perfectRings = child<Copies>("PerfectTimingRing");
    for (auto links : {rings, perfectRings}) links->setMaterial(Style->spriteMaterial);
}

void Kolv4_3DRing::init(const Tesla& weapon) {
    mainScene = &weapon;
    Data->follow(this, weapon.teamId + ".tesla.outermeshid", &Kolv4_3DRing::setStage);
    Data->follow(this, weapon.teamId + ".tesla.perfecttimingstage", &Kolv4_3DRing::setPerfectStage);
}
void Kolv4_3DRing::setStage(int stage) {
    rings->texture =
        Texture::load("content/weapons/tesla/ring/kolv4_ring_speed_" + std::to_string(clamp(stage, 0, 4)));
}
void Kolv4_3DRing::setPerfectStage(int stage) {
    perfectRings->setVisible(stage > 0);
    perfectRings->texture = Texture::load("content/weapons/tesla/ring/kolv4_ring_perfect_timing_" +
                                          std::to_string(clamp(stage - 1, 0, 2)));
}

// The rings rise when the first weapon starts, and sink when the last one stops.
void Kolv4_3DRing::start() {
    untilEnd = 0;
    if (!isActive && untilStart <= 0) untilStart = START_DELAY_SECONDS;
}
void Kolv4_3DRing::stop() {
    if (Kolv::weaponsStarted(mainScene->teamId, 1)) return;
    untilStart = 0;
    if (isActive) untilEnd = END_DELAY_SECONDS;
}

double Kolv4_3DRing::ringHeight() const {
    return snapped((0.5 + 0.5 * std::sin(time2)) * clamp(height, 0, 1) + 4 * height + 1.5, HEIGHT_STEP);
}
double Kolv4_3DRing::getRingHeight() const { return position().y - ringHeight() * PIXELS_PER_UNIT; }

void Kolv4_3DRing::lift(double dt) {
    if (untilStart > 0 && (untilStart -= dt) <= 0)
        isActive = true, targetHeight = RAISED_HEIGHT, targetSpeed = 0.3;
    if (untilEnd > 0 && (untilEnd -= dt) <= 0) isActive = false, targetHeight = targetSpeed = power = 0;
    double share = atRate(3, dt);
    speed = lerp(speed, isActive ? targetSpeed : 0, share), height = lerp(height, targetHeight, share);
    time2 = wrap(time2 + 0.3 * speed * dt, 0.0, TAU);
    time = isActive ? wrap(time + speed * dt, 0.0, TAU) : lerp(time, TAU, atRate(2, dt));
    powerSmoothed = power >= powerSmoothed ? power : std::max(power, powerSmoothed - 0.5 * dt);
}

// The halves snap together just before the perfect moment, and spring apart after it.
void Kolv4_3DRing::holdPerfect(double dt) {
    double charge = mainScene->shotCharge, from = mainScene->perfectFrom(), until = mainScene->perfectUntil();
    bool holds = mainScene->fireValue > 0;
    double goal = !holds           ? lerp(CLOSED_GAP, WIDE_GAP, clamp(height, 0, 1))
                  : charge <= from ? lerp(WIDE_GAP, CLOSED_GAP, ease(charge / from, 30))
                  : charge < until ? CLOSED_GAP
                                   : lerp(CLOSED_GAP, WIDE_GAP,
                                          ease(inverseLerp(until, std::max(2.0, until + 0.1), charge), 0.1));
    perfectGlow = holds && charge > from && charge < until ? 2 : 0;
    gap = lerp(gap, goal, atRate(holds ? 30 : 3, dt));
}

void Kolv4_3DRing::frame(double dt) {
    if (!mainScene) return;
    lift(dt);
    holdPerfect(dt);
    double middle = ringHeight(), glow = power >= 1 ? 2 : 0.2 * power,
           apart = ease(height, 2.2) * 2 * std::fabs(1 - powerSmoothed),
           turn = snapped(time, TURN_STEP_RADIANS);
    rings->copies.clear(), perfectRings->copies.clear();
    if (height < LOWEST_VISIBLE_HEIGHT) return; // the rings are still in the roof
    for (auto& ring : RINGS) put(*rings, ring.radius, middle + ring.rest * apart, turn, glow);
    if (!perfectRings->isVisible()) return;
    put(*perfectRings, PERFECT_RADIUS, middle - gap, turn, perfectGlow);
    put(*perfectRings, PERFECT_RADIUS, middle + gap, PI / 2 - turn, perfectGlow);
}

void Kolv4_3DRing::put(Copies& links, double radius, double up, double turn, double glow) const {
    int count = int(radius * TAU / LINK_LENGTH);
    for (int i = 0; i < count; ++i) {
        Vec2 spot = Vec2::fromAngle(turn + i * TAU / count);
        if ((spot.y > 0) != front) continue;
        double light = (front ? 1 : 0.6) + glow * 0.5, narrow = std::max(0.35, std::fabs(double(spot.y)));
        Vec2 place(spot.x * radius, spot.y * radius * CIRCLE_FLATNESS - up * PIXELS_PER_UNIT);
        links.copies.push_back({Transform(place.round(), 0, {narrow, 1}), {light, light, light}});
    }
}
