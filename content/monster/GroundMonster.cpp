#include "content/monster/GroundMonster.h"
#include "content/effects/StepDust.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Record.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Path.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(GroundMonster, c) {
    c.field("punchFrame", &GroundMonster::punchFrame).field("dustSize", &GroundMonster::dustSize);
}

void GroundMonster::onBuilt() {
    hitPosition = child<Node2D>("HitPosition");
    sprite->frameShown.connect(this, &GroundMonster::frameShown);
    sprite->finished.connect(this, &GroundMonster::endOfAnimation);
    sprite->looped.connect(this, &GroundMonster::endOfAnimation);
}

// ---- how it comes ----

PackedByteStream GroundMonster::beginSpawnData(std::string_view techId, const std::string& variant,
                                               const std::string& teamId, int pathIndex) {
    PackedByteStream out;
    auto world = Worldd::of(teamId);
    std::string moveType = Data->text(techId, ".movetype");
    int ways = world ? int(world->getPaths(moveType, variant).size()) : 0;
    if (ways == 0) {
        Logger->error(std::string(techId) + " finds no way from the " + variant,
                      "GroundMonster.beginSpawnData", moveType);
        return out;
    }
    bool isKnown = pathIndex >= 0 && pathIndex < ways;
    out.encode_bool(Utils::get_side_bool_from_string(variant));
    out.encode_u32(isKnown ? pathIndex : world->getPathIndex(moveType, variant));
    out.encode_u32(Program::current->random.whole());
    return out;
}

bool GroundMonster::readStart(PackedByteStream& in) {
    variant = Utils::get_side_string_from_bool(in.decode_bool());
    pathIndex = in.decode_u32();
    int64_t seed = in.decode_u32();
    if (!in.ok() || !takePlaces()) return false;
    world->assignPathOccupation(Data->text(techId, ".movetype"), path, this);
    sprite->setFrame(int(seed % std::max(sprite->frameCount("walk"), 1)));
    return true;
}
void GroundMonster::readProgress(PackedByteStream& in) {
    double sent = in.decode_float();
    if (sent > 0) progress = sent; // neither -1 nor what is no number
}

bool GroundMonster::takePlaces() {
    Kolv* kolv = Level->getKolv(teamId);
    auto paths = world->getPaths(Data->text(techId, ".movetype"), variant);
    if (!kolv || pathIndex < 0 || pathIndex >= int64_t(paths.size())) return false;
    path = paths[size_t(pathIndex)];
    meleeTarget = kolv->getMeleeTarget(variant);
    return meleeTarget;
}

void GroundMonster::init() {
    if (_createdDueToFullSync) return;
    constexpr double AHEAD = 50;
    supports_full_sync = true;
    setPosition(pointAt(progress));
    lastDelta = pointAt(progress + AHEAD).x - position().x;
    if (lastDelta < 0) setFlip(true);
    animation("walk");
}

// ---- what it does ----

Vec2 GroundMonster::pointAt(double distance) const {
    return path ? path->curve->at(distance) + path->globalPosition() : position();
}

void GroundMonster::subProcess(double dt) {
    if (!walking || !meleeTarget) return;
    progress += dt * Data->real(techId, ".speed") * sprite->speed();
    Vec2 fist = hitPosition->globalPosition();
    double ahead = meleeTarget->curve->nearestPoint(fist).x - fist.x;
    if (sign(ahead) == sign(lastDelta)) return setPosition(pointAt(progress));
    walking = false;
    arrive();
}

void GroundMonster::frameShown(int frame) {
    if (frame == punchFrame && sprite->animation() == "attack" && !dead && !leaving) punch();
    if (dustSize > 0 && sprite->animation() == "walk" && frame % (sprite->frameCount() / 2) == 0) step();
}
void GroundMonster::step() {
    playSound("StepSound");
    auto dust = makeScene<StepDust>("content/effects/StepDust");
    dust->set_size(dustSize);
    dust->setPosition(position());
    parent()->add(dust);
}
// On every peer; the host's Kolv alone loses health.
void GroundMonster::punch() {
    Vec2 fist = hitPosition->globalPosition();
    for (auto layer : {"PunchSound1", "PunchSound2", "PunchSound3"}) playSound(layer);
    InputSystem->shake(40, 0.3, 8, fist);
    if (Kolv* kolv = Level->getKolv(teamId))
        kolv->requestMeleeDamage(int(Data->real(techId, ".damage") * damageModifier), fist, this);
}
// A blow that got through to the hull is seen there.
void GroundMonster::kolvAcceptsDamage() {
    auto blow = makeScene<Node2D>("content/monster/Blow");
    blow->setPosition(hitPosition->globalPosition());
    parent()->add(blow);
}

void GroundMonster::endOfAnimation() {
    if (!dead) return animationEnded();
    if (sprite->animation().starts_with("die")) removeFreeBlocker();
}
void GroundMonster::resumeAfterStagger() { animation(walking ? "walk" : "attack"); }
void GroundMonster::animateDeath() {
    animation("die");
    playSound("DieSound");
}

// ---- the Kolv has fallen: it goes home, each at its own pace ----

void GroundMonster::onGameLost() {
    if (!alive() || leaving) return;
    Super::onGameLost();
    animation("walk");
    sprite->setSpeed(Program::current->random.real(0.9, 1.4));
    setFlip(!sprite->flipX);
}
void GroundMonster::leave(double dt) {
    if (progress <= 0) return;
    progress = std::max(0.0, progress - dt * Data->real(techId, ".speed") * sprite->speed());
    setPosition(pointAt(progress));
}

// ---- for late copies ----

void GroundMonster::recordSide(Record& r) {
    bool right = Utils::get_side_bool_from_string(variant);
    r.flag(right);
    variant = Utils::get_side_string_from_bool(right);
}
void GroundMonster::recordPlace(Record& r) {
    Vec2 place = globalPosition();
    double turn = globalRotation();
    r.vector(place), r.real(turn);
    if (r.reads) setPosition(place), setRotation(turn);
}
void GroundMonster::recordFlip(Record& r) {
    bool flipped = sprite->flipX;
    r.flag(flipped);
    if (r.reads) setFlip(flipped);
}
void GroundMonster::recordSprite(Record& r) {
    if (r.reads)
        Utils::decode_animated_sprite2d_state(r.bytes, *sprite);
    else
        Utils::encode_animated_sprite2d_state(r.bytes, *sprite);
}
