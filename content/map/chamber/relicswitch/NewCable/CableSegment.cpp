/*
 * Draws one stretch of a cable or, with isShadow set, the sagging copy below it, which also
 * carries the holes at both ends. The points, lengths and dark material must be set before it
 * enters the tree, as onReady turns them into tint and positions once. Lighting swaps in a
 * material that the whole cable shares, so a single piece can run the fade for all.
 */
#include "content/map/chamber/relicswitch/NewCable/CableSegment.h"
#include "engine/math/Hash.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(CableSegment, c) {}

namespace {
constexpr double PIXELS_PER_TINT_UNIT = 160; // the same as in cable_segment.frag
constexpr double LIT_ALPHA = 0.1, DARK_ALPHA = 1, FADE_SECONDS = 1;
constexpr double SAG_PER_LENGTH = 0.3;
} // namespace

void CableSegment::onReady() {
    if (isShadow) return becomeShadow();
    setMaterial(matInactive);
    Style->init(this);
    // The shadow of this piece shows the holes; here they would appear twice.
    for (auto end : {"Entry", "Exit"}) child(end)->free();
    // The tint tells the shader the direction across the piece, its length and its distance from the switch.
    // The opacity only marks lit pieces; the shader doesn't read it.
    double angle = (points.front() - points.back()).angle() + PI / 2;
    // With 160 pixels to a unit, a piece of 80 pixels that starts 320 pixels along the cable gets
    // 0.5 and 2.
    setSelfTint(
        {angle, cableTotalLength / PIXELS_PER_TINT_UNIT, cableOffset / PIXELS_PER_TINT_UNIT, DARK_ALPHA});
}

void CableSegment::becomeShadow() {
    Random dice{hashOf(Vec2i(points.front()))};
    // The second turn adds one to three quarters, so the two holes never look the same way: 2 and
    // 2 more give 0.
    int turn = dice.whole(0, 3), other = (turn + dice.whole(1, 3)) % 4;
    auto place = [&](const char* name, Vec2 at, int quarters) {
        auto end = child<Node2D>(name);
        end->setPosition(at);
        end->setRotation(quarters * PI / 2);
    };
    place("Entry", points.front(), turn);
    place("Exit", points.back(), other);
    Style->init(this);
    setMaterial({});
    setSelfTint({0, 0, 0, 0.3});
    // The sine is 0 at both ends, so the shadow stays fixed to its holes and hangs lowest in the
    // middle, by 30 pixels for a length of 100. A single point is skipped, as it would divide by
    // zero.
    for (size_t i = 0; i < points.size() && points.size() > 1; ++i)
        points[i].y +=
            cableTotalLength * SAG_PER_LENGTH * std::sin(PI * double(i) / double(points.size() - 1));
}

void CableSegment::glow(double from, double to) {
    // Two running fades would both write the same shader value.
    if (tweened) tweened->kill();
    tweened = &tween().feed(from, to, FADE_SECONDS,
                            [this](double power) { matActive->set("activation_power", power); });
}

void CableSegment::activate(bool withTween) {
    if (isShadow) return;
    setMaterial(matActive);
    setSelfTint(selfTint().withAlpha(LIT_ALPHA));
    if (withTween) glow(0, 1);
}
void CableSegment::deactivate(bool withTween) {
    if (isShadow || !matActive) return;
    setSelfTint(selfTint().withAlpha(DARK_ALPHA));
    if (withTween) glow(1, 0);
    // The lit material has to stay until the fade is over, or nobody would see it.
    after(FADE_SECONDS, [this] { setMaterial(matInactive); });
}
