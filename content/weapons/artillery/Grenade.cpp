/*
 * Flies a grenade in an arc under gravity and lets it explode on the ground or when its fuse runs
 * out. On entering the world it takes its size from the team's upgrades and makes its smoke trail;
 * fire() then sets the velocity and the blast radius. The first foe it touches starts the fuse and
 * is remembered for the direct hit. The explosion happens once: it shows its effects, damages the
 * foes inside the blast area and leaves the node alive for a while so that its sounds can play
 * out.
 */
#include "content/weapons/artillery/Grenade.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/BulletSmoke.h"
#include "content/weapons/artillery/effects/MortarExplosion.h"
#include "content/weapons/artillery/effects/SmoketrailDebris.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timer.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(Grenade, c) {}

namespace {
const std::string FOLDER = "content/weapons/artillery/";
struct Whistle {
    double volume, pitch;
};
// Volume and pitch for each size of grenade.
constexpr Whistle WHISTLES[] = {{-12, 1.6}, {-6, 1.3}, {-2, 1.15}, {3, 1}, {7, 0.8}};
constexpr double LONGEST_FLIGHT_SECONDS = 10;
constexpr double SMOKE_SPACING = 5;
constexpr size_t SMOKE_POINTS = 100;
constexpr double DEBRIS_BELOW_Y = -40; // above this height there is no earth to tear loose
constexpr double STUN_PER_DAMAGE = 0.05;
constexpr double REDUCED_EFFECT_DECIBELS = -4;
} // namespace

double Grenade::strength(std::string_view key) const { return Data->real(teamId, key); }
bool Grenade::has(std::string_view upgrade) const { return Data->flag(teamId, upgrade); }
Vec2 Grenade::collisionPoint() const { return child<Node2D>("CollisionPoint")->globalPosition(); }

void Grenade::onBuilt() {
    sprite = child<Sprite>("Sprite");
    blast = child<Area>("ExplosionArea");
    fuse = child<Timer>("FuseTimer");
    areaEntered.connect(this, &Grenade::touch);
    fuse->timeout.connect(this, &Grenade::explode);
}

void Grenade::onEnter() {
    int barrel = int(Data->whole(teamId, ".artillery.cannonbarrelsize"));
    // Barrel 5 uses size 2, and other values are limited to 0 to 4, so 7 becomes 4. The size is
    // also the index into WHISTLES, which has to keep an entry for each.
    size = barrel == 5 ? 2 : clamp(barrel, 0, 4);
    sprite->setFrame(size);
    Style->init(this);

    // This trail is not from the pool: the grenade makes its own and frees it in onLeave().
    smoke = makeScene<BulletSmoke>(FOLDER + "BulletSmoke");
    smoke->width = 6 + 1.8 * size;
    Style->init(smoke);
    smoke->begin(globalPosition());
    smoke->linger(1.5, 2.5);
    Battlefield::addEffect(smoke);
}
void Grenade::onLeave() {
    if (smoke) smoke->free();
}

// ---- its flight ----

void Grenade::fire(double initialVelocity) {
    velocity = Vec2(0, -initialVelocity).rotated(rotation());
    radius = strength(".artillery.grenadesexplosionradius");
    // The radius is set now, as an area detects things in a new radius only in the next step.
    blast->child<Shape>()->setCircle(radius);

    auto flash = makeScene<Node2D>(FOLDER + "MuzzleFlash");
    flash->setPosition(globalPosition());
    // The flash needs the aim, where 0 points up, so this has to come before the rotation is
    // replaced by the angle of flight at the end.
    flash->setRotation(rotation());
    flash->setScale(Vec2::ONE * (2.3 + size * 0.375));
    Battlefield::addEffect(flash);
    setRotation(velocity.angle());
}

void Grenade::physicsStep(double dt) {
    if (exploded) return;
    double before = velocity.y;
    velocity.y += float(dt * strength(".artillery.grenadegravity"));
    // Y grows downwards, so a rising grenade has a negative vertical speed. When gravity takes it
    // from -3 to 1, say, the peak lies in this step, and the whistle starts. A grenade fired
    // downwards has no such step and stays silent.
    if (fullEffect && before < 0 && velocity.y >= 0) { // at the highest point
        auto sound = whistle();
        sound->baseVolume = WHISTLES[size].volume;
        sound->basePitch = WHISTLES[size].pitch;
        sound->startSound();
    }
    setPosition(position() + velocity * dt);
    setRotation(velocity.angle());
    if (smoke) smoke->follow(globalPosition(), SMOKE_SPACING, SMOKE_POINTS);
    // A grenade that has hit nothing by then is removed without exploding.
    if ((aliveTime += dt) > LONGEST_FLIGHT_SECONDS) free();
}

// Used to start the whistle and again to stop it. A team with both upgrades gets the direct one.
Sound* Grenade::whistle() const {
    return child<Sound>(has(".artillery.direct")   ? "WhistleDirect"
                        : has(".artillery.splash") ? "WhistleSplash"
                                                   : "WhistlePlain");
}

void Grenade::touch(Area* area) {
    // Once the fuse runs, further touches are ignored, the ground's included, and the timer alone
    // sets off the explosion.
    if (fuseStarted || exploded) return;
    if (!area->isIn("monster")) return explode();
    if (!foeOf(teamId, area)) return;
    fuseStarted = true;
    directlyHitBody = area;
    fuse->start();
}

// ---- end ----

void Grenade::explode() {
    if (std::exchange(exploded, true)) return;
    whistle()->stop();
    if (smoke) smoke->dissolve(0.8, Way::In);
    burst();
    playImpact();
    sprite->hide();
    hurtMonsters();
    after(0.1, [this] { hide(); });
    // The sounds are children of this node and would go with it, as would the smoke, which needs
    // 0.8 seconds to dissolve.
    after(2.5, [this] { free(); });
}

void Grenade::burst() {
    // A radius of 40 gives 0.8, 100 gives 1.1 and 160 gives 1.4.
    double scale = remap(radius, 40, 160, 0.8, 1.4);
    auto fire = makeScene<MortarExplosion>(FOLDER + "effects/MortarExplosion");
    fire->size = size, fire->radius = radius, fire->teamId = teamId;
    fire->splashMode = has(".artillery.splash");
    fire->setScale(Vec2::ONE * scale);
    fire->setRotation(rotation() + PI + Program::current->random.real(-0.15, 0.15));
    fire->setPosition(collisionPoint());
    Battlefield::addEffect(fire);
    if (globalPosition().y > DEBRIS_BELOW_Y) throwDebris(scale);
}

void Grenade::throwDebris(double scale) {
    // The random part is drawn once, before the loop. Size 2 throws at least six pieces.
    for (int left = (size + 1) * 2 + Program::current->random.whole(0, size); left > 0; --left) {
        auto piece = makeScene<SmoketrailDebris>(FOLDER + "effects/SmoketrailDebris");
        piece->speed = scale;
        piece->setPosition(collisionPoint());
        Battlefield::addNextFrame(piece);
    }
}

void Grenade::playImpact() {
    int level = int(strength(".artillery.soundlevel"));
    std::string kind = has(".artillery.direct") ? "Direct" : has(".artillery.splash") ? "Splash" : "";
    bool special = !kind.empty() && level >= 1 && level <= 4;
    // Level 1 has no number in its name: "ImpactDirect", then "ImpactDirect2" up to
    // "ImpactDirect4". Without an upgrade, or with a level outside 1 to 4, the plain sound is
    // played.
    auto sound =
        child<Sound>(special ? "Impact" + kind + (level > 1 ? std::to_string(level) : "") : "ImpactPlain");
    sound->baseVolume = fullEffect ? 0 : REDUCED_EFFECT_DECIBELS;
    sound->startSound();
}

// The monster that the grenade touched first takes more damage, if the explosion still reaches it.
void Grenade::hurtMonsters() {
    double damage = strength(".artillery.grenadedamage"),
           direct = damage * strength(".artillery.directhitdamage");
    for (Area* area : blast->areas()) {
        auto monster = foeOf(teamId, area);
        if (!monster) continue;
        // If no monster was touched, or it is gone by now, the weak pointer is null and matches no
        // area. With a damage of 40 and a direct factor of 1.5, the touched monster takes 60 and
        // the others 40.
        bool touched = area == directlyHitBody.get();
        double power = touched ? direct : damage;
        if (touched && has(".artillery.direct")) {
            auto effect = makeScene<Node2D>(FOLDER + "effects/ArtilleryDirectHit");
            effect->setScale(Vec2::ONE * remap(size, 1, 4, 0.5, 1));
            effect->setRotation(rotation());
            effect->setPosition(collisionPoint());
            Battlefield::addEffect(effect);
            child<Sound>("DirectHitSound")->startSound();
        }
        hitMonster(monster, "artillery", power, power * STUN_PER_DAMAGE);
    }
}
