#include "content/gadgets/kolvarmor/KolvArmor.h"
#include "content/kolv/CupolaPath.h"
#include "content/monster/Monster.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"
#include "systems/style/Style.h"

REGISTER(KolvArmor, c) {
    c.field("synchronizer", &KolvArmor::synchronizer).remote("pulse", &KolvArmor::pulse, FromHost);
}

namespace {
constexpr int PLATES = 13, LOOKS = 4;
constexpr double PULSE_DEPTH = 30; // pixels that the pulse reaches beyond the hull
constexpr double STUN = 3, SPARKING_SECONDS = 3.7;
constexpr double RELOAD_SECONDS = 3.2, PULSE_SECONDS = 3.8; // since the beginning of the pulse
// While the armour sparks: flashes, and changes of its light.
constexpr double ZAP_COUNT = 10, BLINK_COUNT = 20;
// When a pulse begins, the count of damage is set to this, so that damage during the pulse doesn't start
// another pulse.
constexpr double DAMAGE_COUNT_IN_PULSE = -1000;
} // namespace

void KolvArmor::onBuilt() {
    reach = child<Area>("Reach");
    arc = child<TeslaArc>("Arc");
}

// The plates lie along the rail over the hull, so they fit every Kolv.
void KolvArmor::init(CupolaPath* path) {
    auto& hull = *path->curve;
    std::vector<Vec2> band, outside;
    for (int i = 0; i < PLATES; ++i) {
        double at = hull.length() * i / (PLATES - 1);
        Vec2 place = hull.at(at), along = hull.at(at + 1) - hull.at(at - 1);
        band.push_back(place);
        outside.insert(outside.begin(), place + place.normalized() * PULSE_DEPTH);
        auto plate = add(make<Sprite>());
        plate->setFrames(Sheet::load("content/gadgets/kolvarmor/plate"));
        plate->setPosition(place);
        plate->setRotation(along.angle());
        plates.push_back(plate);
    }
    band.insert(band.end(), outside.begin(), outside.end());
    reach->child<Shape>()->setPolygon(band);
    Data->follow(this, teamId + ".kolvarmor.stage", &KolvArmor::setStage);
    Style->init(this);
}
void KolvArmor::onReady() { Data->follow(this, teamId + ".kolv.health", &KolvArmor::countDamage); }

void KolvArmor::setStage(int stage) {
    look = std::clamp(stage / 2, 0, LOOKS - 1);
    light(false);
}
void KolvArmor::light(bool on) {
    for (auto plate : plates) plate->setFrame(look * 2 + on);
}

// ---- the pulse ----

void KolvArmor::countDamage(double health, double before) {
    double enough = Data->ofOr(teamId, ".kolvarmor.pulsedamagethreshold", 200).real();
    if (!Network->isServer() || enough <= 0 || health >= before) return;
    damageReceived += before - health;
    if (damageReceived < enough) return;
    damageReceived = DAMAGE_COUNT_IN_PULSE;
    double duration = Data->ofOr(teamId, ".kolvarmor.pulsestunduration", 4).real();
    for (auto area : reach->areas())
        if (auto monster = as<Monster>(foeOf(teamId, area))) monster->sustainStun(STUN, duration);
    synchronizer->networkRpc(remote(this, &KolvArmor::pulse), HERE_TOO);
}
void KolvArmor::pulse() {
    time = 0;
    child<Sound>("PulseSound")->startSound();
}

void KolvArmor::frame(double dt) {
    if (time < 0) return;
    double before = std::exchange(time, time + dt);
    if (before < RELOAD_SECONDS && time >= RELOAD_SECONDS) damageReceived = 0;
    if (time >= PULSE_SECONDS) {
        time = -1;
        return light(false);
    }
    double share = std::min(time / SPARKING_SECONDS, 1.0);
    light(int(share * BLINK_COUNT) % 2);
    bool zaps = std::fmod(share * ZAP_COUNT, 1) < 0.1;
    if (zaps && !std::exchange(hasZapped, zaps)) zap();
    hasZapped = zaps;
}

// Shows lightning from the nearest plate to each monster in reach. It does no damage.
void KolvArmor::zap() {
    for (auto area : reach->areas()) {
        auto monster = as<Monster>(area);
        if (!monster) continue;
        Vec2 target = monster->getCenter();
        auto nearest = std::ranges::min(
            plates, {}, [&](Sprite* plate) { return plate->globalPosition().distanceTo(target); });
        arc->strike(nearest->globalPosition(), target);
    }
}
