/*
 * Walks a monster along a path, with its place held in one number, `progress`, from which
 * `standAt` derives the position. The host sends only side and path index; `readStart` finds the
 * trail from them, and `init` then needs that trail to place the monster. On the way home the same
 * walk runs with negative time.
 */
#include "content/monster/GroundMonster.h"
#include "content/monster/Record.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(GroundMonster, c) {}

// ---- arrival ----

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
    // With 3 paths, 0 to 2 are kept, while -1 or 3 lets the world choose.
    bool isKnown = pathIndex >= 0 && pathIndex < ways;
    out.encodeBool(Utils::getSideBoolFromString(variant));
    out.encodeU32(isKnown ? pathIndex : world->getPathIndex(moveType, variant));
    return out;
}

bool GroundMonster::readStart(PackedByteStream& in) {
    variant = Utils::getSideStringFromBool(in.decodeBool());
    pathIndex = in.decodeU32();
    if (!in.ok() || !takeTrail()) return false;
    world->assignPathOccupation(Data->text(wayKey(), ".movetype"), trail.path, this);
    return true;
}
bool GroundMonster::takeTrail() {
    trail = Trail::find(teamId, Data->text(wayKey(), ".movetype"), variant, pathIndex);
    return bool(trail);
}

void GroundMonster::init() {
    // `record` has already restored the position and the flip of such a copy.
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    standAt(progress);
    setFlip(ahead() < 0);
}

void GroundMonster::record(Record& r) {
    Super::record(r);
    bool right = Utils::getSideBoolFromString(variant);
    r.flag(right), r.id(pathIndex), r.real(progress), r.vector(offset);
    if (!r.reads) return;
    variant = Utils::getSideStringFromBool(right);
    // The trail itself isn't sent, so it is found again from side and index.
    if (r.ok() && !takeTrail()) r.refuse();
}

// ---- walking ----

void GroundMonster::walk(double dt) {
    // At speed 20 and animation speed 0.5, a step of 0.1 seconds covers 1 pixel. A monster going
    // home stops at the start of its path.
    standAt(std::max(0.0, progress + dt * Data->real(techId, ".speed") * sprite->speed()));
}
double GroundMonster::distanceToKolv() const {
    return std::abs(position().x - Utils::getKolvPosition(teamId).x);
}

void GroundMonster::startLeaving() { turnHome("walk"); }
void GroundMonster::turnHome(std::string_view walk) {
    animation(walk);
    // Also varies the pace of the way home, as `walk` multiplies by the animation's speed.
    sprite->setSpeed(Program::current->random.real(0.9, 1.4));
    setFlip(ahead() > 0);
}
void GroundMonster::leave(double dt) { walk(-dt); }

void GroundMonster::animateDeath() {
    animation("die");
    playSound("DieSound");
}
