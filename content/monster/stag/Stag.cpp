#include "content/monster/stag/Stag.h"
#include "content/kolv/Kolv.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/PathProjectile.h"
#include "content/monster/Record.h"
#include "content/worlds/ProjectileTargets.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Stag, c) { MonsterKind::add<Stag>(17, "stag", {"walk", 45, 80}); }

namespace {
// The stag shoots when it is nearer to the Kolv than this, in pixels. It stops after this share of its
// visible path.
constexpr double SHOOTING_DISTANCE = 400, STOP_SHARE = 0.6;
constexpr int POUND_FRAME = 16;
} // namespace

Bytes Stag::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("stag", variant, teamId).data;
}

void Stag::init() {
    Super::init();
    if (createdDueToFullSync) return;
    animation("walk");
    playSound("StagEnters");
}
void Stag::record(Record& r) { Super::record(r), r.flag(walking), r.whole(barrage), r.whole(lastWalkFrame); }

void Stag::subProcess(double dt) {
    if (!walking) return;
    walk(dt);
    if (progress < trail.share(STOP_SHARE)) return;
    walking = false;
    animation("ground");
}
void Stag::animationEnded() {
    if (!walking || leaving) return;
    if (sprite->animation() != "walk") return animation("walk");
    if (Network->isClient() || distanceToKolv() >= SHOOTING_DISTANCE) return;
    startBarrage(barrage + 1);
    PackedByteStream out;
    Record r(out, false);
    r.whole(barrage), r.real(progress);
    networkPhaseChanged(0, out.data);
}
// The stag walks on while it shoots. So a copy that hears of a barrage late first goes back to where the
// barrage began, or it would make up for steps that it has already taken.
void Stag::remoteSetPhase(int, PackedByteStream& in) {
    Record r(in, true);
    int number = 0;
    double start = 0;
    r.whole(number), r.real(start);
    if (!r.ok()) return Logger->error("the barrage of a stag makes no sense", "Stag.remote_set_phase");
    if (!walking) return;
    standAt(start);
    startBarrage(number);
}
void Stag::startBarrage(int number) {
    barrage = number;
    animation("shoot");
}
void Stag::resumeAfterStagger() {
    int frame = lastWalkFrame; // kept, as playing "walk" sets lastWalkFrame to its first frame
    animation(walking ? "walk" : "ground");
    if (walking) sprite->setFrame(frame);
}

// ---- its shots ----

void Stag::frameShown(int frame) {
    auto& name = sprite->animation();
    if (name == "walk")
        lastWalkFrame = frame;
    else if (name == "shoot") {
        if (frame == 0) playSound("BarrageSound");
        Random draws(uint64_t(UID) + uint64_t(barrage) * 100 + uint64_t(frame));
        if (auto point = child<Node2D>("Shot" + std::to_string(frame))) shoot(point->globalPosition(), draws);
    } else if (name == "ground") {
        if (frame == 0) playSound("StartPound");
        if (frame == POUND_FRAME) pound();
    }
}

// Fires a shot that flies up and over the Kolv, and comes down on the far side.
void Stag::shoot(Vec2 from, Random& draws) {
    auto targets = ProjectileTargets::of(teamId);
    if (!targets) return;
    double x = draws.real(100, 400) * ahead();
    Vec2 over(x, draws.real(-500, -300));
    auto shot = makeScene<PathProjectile>("content/monster/stag/StagAirProjectile");
    shot->teamId = teamId, shot->damageSource = damageSource;
    shot->damage = harm(".airprojectiledamage");
    shot->speed = Data->real(techId, ".airprojectilespeed") * draws.real(0.9, 1.1);
    Vec2 aim = targets->getStableRandom(over + Vec2(Utils::getKolvPosition(teamId).x, 0), draws);
    aim = ProjectileTargets::scattered(aim, draws);
    parent()->add(shot);
    shot->start(Curve({{from, {}, over}, {aim, over, {}}}), Easing::Linear, Way::OutIn);
    playSound("StagShot");
}

void Stag::pound() {
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv) return;
    Vec2 from = child<Node2D>("Ground1")->globalPosition();
    InputSystem->shake(100, 0.3, 8, from);
    auto ridge = makeScene<DirectProjectile>("content/monster/stag/StagGroundProjectile");
    ridge->teamId = teamId, ridge->damageSource = damageSource;
    ridge->damage = harm(".groundprojectiledamage");
    ridge->speed = Data->real(techId, ".groundprojectilespeed");
    ridge->origin = from;
    ridge->target = kolv->getMeleeTarget(variant)->curve->nearestPoint(from);
    ridge->setPosition(from);
    parent()->add(ridge);
    playSound("GroundPoundSound");
}
