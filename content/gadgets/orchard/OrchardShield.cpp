/*
 * Lets a shield rise out of the hull, take shots and sink back. The record must be filled before
 * init(), which derives the start, the turn and the pace from it. Each peer shows the hit, but
 * only the host counts down the hit points in absorb() and from there calls dissolve().
 */
#include "content/gadgets/orchard/OrchardShield.h"
#include "content/monster/MonsterProjectile.h"
#include "engine/math/Random.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tree.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(OrchardShield, c) {}

namespace {
constexpr double INNER_RISE = 35, OUTER_RISE = 48, SINKING_DEPTH = 40;
}

void OrchardShield::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    areaEntered.connect(this, &OrchardShield::absorb);
}
void OrchardShield::onReady() {
    join(teamId + "-orchard-shield");
    join("lostL");
    Style->init(this);
}

// A point deeper in the hull, along the shield's own axis: with a rotation of 0 it lies straight
// below its place.
Vec2 OrchardShield::inward(double pixels) const {
    return record.position + Vec2(0, pixels).rotated(record.rotation);
}
void OrchardShield::init(double delay) {
    setPosition(inward(record.outer ? OUTER_RISE : INNER_RISE));
    setRotation(record.rotation);
    setDrawOrder(record.outer ? -2 : -1);
    // Between 0.6 and 1 second, seeded with the UID so that the peers agree while neighbouring
    // shields rise unevenly.
    double time = 0.6 + Random(uint64_t(record.UID)).real(0, 0.4);
    tween().wait(delay).to(this, "position", record.position, time).ease(Easing::Quad, Way::Out);
}

void OrchardShield::absorb(Area* area) {
    auto missile = as<Missile>(area);
    if (done || !missile || !missile->flying) return;
    int damage = missile->damage; // the shot may be freed by the next call
    as<Attacker>(area)->kolvAbsorbsDamage();
    sprite->restart("hit");
    if (!Network->isServer()) return; // the host tells when the shield is used up
    record.remainingHp -= damage;
    // Dissolving comes first, so listeners to `exhausted` already find `done` set. Damage beyond
    // the remaining points is lost: 2 points and a shot of 3 end at -1.
    if (record.remainingHp <= 0) dissolve();
    exhausted();
}

void OrchardShield::dissolve() {
    if (std::exchange(done, true)) return;
    setDetects(false);
    bool isLast = true; // the sound plays only for the last of several shields
    // This shield has set its own `done` above, so it doesn't stand in the way of the sound.
    tree().each<OrchardShield>(teamId + "-orchard-shield",
                               [&](OrchardShield& other) { isLast &= other.done; });
    if (isLast) child<Sound>("EndSound")->startSound();
    setTint({0.4, 0.4, 0.4});
    sprite->restart("shrivel");
    tween()
        .wait(0.2)
        .to(this, "position", inward(SINKING_DEPTH), 0.4)
        .ease(Easing::Quad, Way::In)
        .call([this] { free(); });
}
