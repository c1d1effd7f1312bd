// The part of the sword that hits monsters with the blade, and reflects shots with its base.
#include "content/kolv/kolv2/SwordBombExplosion.h"
#include "content/monster/Monster.h"
#include "content/monster/MonsterProjectile.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/sword/SwordWeapon.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

namespace {
constexpr double SECONDS_UNTIL_NEXT_STAB = 1, HALT_AFTER_BANG_SECONDS = 0.2;
// As shares of the force at full speed. A cut below the first force bounces off, and so does one below the
// second force that wouldn't kill. Only monsters that are nearly dead are killed by any cut.
constexpr double LEAST_CUTTING_FORCE = 0.12, LEAST_FORCE_UNLESS_DEADLY = 0.4;
constexpr double NEARLY_DEAD_HEALTH = 2;
constexpr double DAMAGE_TO_SHOTS = 100, REFLECTED_DAMAGE_FACTOR = 2;
constexpr double FLASH_Y = -24;
} // namespace

void SwordWeapon::strike(double dt) {
    // Runs in every state of the sword, so the wait after a stab also passes while it retracts or
    // swings.
    for (auto& [monster, seconds] : piercedMonsters) seconds -= dt;
    std::erase_if(piercedMonsters, [](auto& each) { return each.second <= 0; });
    if (extending)
        stab();
    else if (started && !retracting)
        slice();
}

// ---- stabs: they pierce monsters until their strength is used up ----

void SwordWeapon::stab() {
    for (auto area : hitArea->areas()) {
        Hittable* monster = foeOf(teamId, area);
        if (!monster || piercedMonsters.contains(monster->monsterId())) continue;
        // The bomb takes the place of the stab in this step. The monster isn't noted as pierced,
        // so the blade can still stab it once burst() has hidden the tip. Place and angle are sent
        // along so that the blast is at the same spot for all peers.
        if (bombTip->isVisible())
            return showToAll(
                remote(this, &SwordWeapon::burst, bombTip->globalPosition(), bombTip->globalRotation()));
        double deadly = monster->deadlyDamage(), damage = std::min(double(remainingPierceDamage), deadly);
        piercedMonsters[monster->monsterId()] = SECONDS_UNTIL_NEXT_STAB;
        hitMonster(monster, "swordstabfast1", damage, 5 * damage);
        // Damage below the deadly amount means that the blade has met something it can't kill,
        // which is what the mark shows.
        if (damage < deadly) networkImpact();
        if (!value(".sword.stabcontinuousstabbing"))
            remainingPierceDamage = int(remainingPierceDamage - damage);
        if (remainingPierceDamage <= 0) return turnBack();
    }
}

void SwordWeapon::burst(Vec2 place, double angle) {
    bombTip->hide();
    extendPause = HALT_AFTER_BANG_SECONDS;
    SwordBombExplosion::at(place, angle, *this);
}

// ---- swings: they cut each monster that the blade has just touched, and lose speed ----

void SwordWeapon::slice() {
    // The power weakens slow cuts strongly: half the pace gives a force of about 0.32, which is
    // below 0.4 and so cuts only if it kills. It is worked out once, so braking at one monster
    // doesn't weaken the cut through the next in this step.
    double force = std::pow(pace, 1.65), electricity = real(".sword.electricdamage");
    bool met = false;
    for (auto& area : touched) {
        Hittable* monster = foeOf(teamId, area);
        if (!monster) continue;
        met = true;
        // Comes before the test of the force, so even a cut that bounces off gives its electric
        // damage.
        if (electricity > 0) hitMonster(monster, "swordelectrified", electricity, 100);
        double damage = real(".sword.slicedamage") * force, deadly = monster->deadlyDamage();
        if (force < LEAST_CUTTING_FORCE || (force < LEAST_FORCE_UNLESS_DEADLY && damage < deadly)) {
            if (deadly <= NEARLY_DEAD_HEALTH)
                hitMonster(monster, "sword", deadly, 0);
            else if (force > 0.1)
                recoil();
            // A blade that bounces off goes no further, so the remaining touched monsters aren't
            // cut in this step.
            break;
        }
        hitMonster(monster, "sword", damage, 30 * pace);
        networkImpact();
        // The share of the cut that the monster used up. If 30 of 120 would kill, it is 0.25, and
        // a slicebrake of 0.4 leaves 0.9 of the speed. A monster that survives brakes fully.
        double resistance = clamp(deadly / damage, 0, 1);
        speed *= 1 - resistance * real(".sword.slicebrake");
        sound(force > 0.8 && resistance >= 0.1 ? "HitSound" : "SmallHitSound")->startSound();
    }
    // Sparks and their sound come once per step, however many monsters were met, and also after a
    // recoil.
    if (!met || electricity <= 0) return;
    sparks->restart("spark_" + std::to_string(Program::current->random.whole(0, 2)));
    sound("SparksSound")->startSound();
}

// Doesn't change the speed; the sound and the two tweens just show that the cut was too weak.
void SwordWeapon::recoil() {
    sound("TooSlowSound")->startSound();
    tween().fromTo(this, "scale", Vec2::ONE * 0.8, Vec2::ONE, 1).ease(Easing::Elastic, Way::Out);
    double side = Program::current->random.chance(0.5) ? 0.3 : -0.3;
    tween().fromTo(bladeSprite, "rotation", side, 0, 0.3).ease(Easing::Quad, Way::Out);
}

void SwordWeapon::networkImpact() { showToAll(remote(this, &SwordWeapon::impact)); }
void SwordWeapon::impact() {
    auto mark = makeScene<AnimatedSprite>("content/weapons/sword/Impact");
    // Uses the peer's own blade, so the mark fits what that peer sees, unlike burst(), which is
    // sent its place.
    mark->setPosition(blade->position() + Vec2(0, -16).rotated(blade->rotation()));
    mark->setRotation(blade->rotation());
    // Mirrors the mark for swings in the negative direction; stabs have no such direction.
    mark->flipX = !extending && speed < 0;
    mark->finished.connect(mark, [mark] { mark->free(); });
    add(mark);
    Style->init(mark);
    mark->restart("hit");
}

// ---- the base: it reflects shots ----

void SwordWeapon::reflect(Area* area) {
    auto shot = as<Attacker>(area);
    if (!shot) return;
    auto known = as<MonsterProjectile>(area);
    // True only if `known` isn't null, which the code after the early return relies on.
    bool returns = value(".sword.reflectprojectiles") && known && known->reflectable;

    // A copy for each shot, so that shots in quick succession don't cut off each other's flash.
    auto flash = as<AnimatedSprite>(copyOf(baseEffect));
    // angle() counts from the right but the art points up, hence the quarter turn: a shot straight
    // above has -PI / 2 and gives 0.
    double outward = (area->globalPosition() - globalPosition()).angle() + PI / 2;
    // The flash is a child of the sword, so the sword's own rotation is taken out of the world
    // angle. The embers below go to the battlefield and keep that angle.
    flash->setPosition(Vec2(0, FLASH_Y).rotated(outward - globalRotation()));
    flash->setRotation(outward - globalRotation());
    flash->finished.connect(flash, [flash] { flash->free(); });
    add(flash);
    flash->restart(returns ? "reflect" : "networkImpact");
    sound("ReflectSound")->startSound();
    tween().fromTo(base, "tint", Colour(10, 10, 10), Colour(), 0.3).ease(Easing::Quad, Way::Out);

    if (!returns) return shot->kolvReflectsDamage(DAMAGE_TO_SHOTS, 0);
    auto embers = makeScene<Node2D>("content/weapons/sword/ReflectionParticles");
    embers->setPosition(flash->globalPosition());
    embers->setRotation(outward);
    Battlefield::addEffect(embers);
    if (value(".sword.reflectprojectilesexplosive")) {
        auto bang = makeScene<Explosion>("content/shared/explosions/Explosion2");
        bang->teamId = teamId;
        // A shot holds one such node; the old one is freed here because nothing would refer to it
        // after the next line.
        if (known->spawnOnFree) known->spawnOnFree->free();
        known->spawnOnFree = bang;
    }
    // No damage, so that the shot lives on, now accelerated and with doubled damage.
    shot->kolvReflectsDamage(0, real(".sword.reflectionacceleration"), REFLECTED_DAMAGE_FACTOR);
    shot->damageSource = "swordreflection1";
}
