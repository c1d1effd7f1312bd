/*
 * Takes a charge from the hand that lets it go to its blast. The fuse runs down on every peer in
 * tick, but only the peer that simulates the charge watches for walls and impacts. It sends what
 * it finds through tell, and onDropEvent arms the charge, sticks it to a wall or blows it up. The
 * fuse, `activated` and `stickingTo` hold the state between these steps: showState draws it, keep
 * stores it, and picking the charge up clears it.
 */
#include "content/gadgets/blastMining/Mine.h"
#include "content/map/Map.h"
#include "content/shared/explosions/MiningBlast.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include <algorithm>

REGISTER(Mine, c) {}

namespace {
constexpr double FUSE_SECONDS = 3, STICKY_FUSE_SECONDS = 1.5;
// The first is the speed above which a charge gets armed, the second the change of velocity within
// one step that counts as a hit.
constexpr double ARMING_SPEED = 20, IMPACT_SPEED = 15;
// A charge that hits something breaks the rock around a point ahead of it. The point's distance is this share
// of the radius in which rock breaks.
constexpr double IMPACT_OFFSET_SHARE = 0.8;
constexpr double BLAST_DELAY_SECONDS = 0.1;
constexpr int LARGEST_KIND = 100;
} // namespace

// Values from 100 up mean the largest kind, and others are held between 0 and 4: 7 gives 4. A team
// without the upgrade gets 0.
int Mine::sizeFor(const std::string& teamId) {
    int size = int(Data->ofOr(teamId, ".blastmining.bombsize", 0).real());
    return size >= LARGEST_KIND ? LARGEST_KIND : std::clamp(size, 0, 4);
}

bool Mine::does(std::string_view key) const { return bool(Data->ofOr(teamId(), key, false)); }

void Mine::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite"), adhesion = child<AnimatedSprite>("Adhesion");
    sprite->frameShown.connect(this, &Mine::beep);
}
void Mine::onReady() {
    Super::onReady();
    Style->init(this);
    showState();
}

// ---- carriers ----

bool Mine::canFocusCarry(std::string_view teamId) const { return !isDying() && Super::canFocusCarry(teamId); }

void Mine::onCarried(Carrier* carrier) {
    // This must come before `stickingTo` is cleared: sticks() reads it, and the charge would
    // otherwise stay frozen.
    if (sticks() && isSimulatedHere()) setFrozen(false);
    setTeam(carrier->carryingTeam());
    activated = false, stickingTo = {};
    untilExplosion = maxUntilExplosion = 0;
    child<Sound>("HotSound")->stopIfPlaying();
    showState();
}
void Mine::onDropped(Carrier*) {
    if (globalPosition().y < Const::KOLV_CELLAR_ENTRANCE_Y) return; // waits while its player sits
    // With one of these upgrades no fuse starts here. The charge stays harmless until watch arms
    // it or finds it a wall.
    if (!does(".blastmining.explodeonimpact") && !does(".blastmining.stickycharge"))
        activate(FUSE_SECONDS, "ActivateSound");
}

// ---- each step ----

void Mine::tick(double dt) {
    Vec2 before = std::exchange(lastVelocity, velocity());
    if (isSimulatedHere() && !isCarried()) watch(before);
    // watch may just have set the charge off.
    if (isDying()) return;
    // Remembering this limits the explosion to the step in which the fuse runs out. A charge armed
    // for impact has a fuse of 0 from the start and must not go off here.
    bool burns = untilExplosion > 0;
    untilExplosion = std::max(untilExplosion - dt, 0.0);
    if (burns && untilExplosion == 0 && isSimulatedHere())
        tell(EXPLODE);
    else
        blink();
}

void Mine::watch(Vec2 velocityBefore) {
    // This upgrade goes first if the team has both. The charge has to get fast before it can hit:
    // once armed, slowing from 18 to 2 in one step is a change of 16 and sets it off. The velocity
    // from before the hit is sent, as the present one may already point away from the rock.
    if (does(".blastmining.explodeonimpact")) {
        if (!activated && velocity().length() > ARMING_SPEED)
            tell(ARM);
        else if (activated && untilExplosion == 0 && velocity().distanceTo(velocityBefore) > IMPACT_SPEED)
            tell(EXPLODE, velocityBefore.normalized());
    } else if (!activated && does(".blastmining.stickycharge"))
        for (Body* wall : touching()) {
            if (!Data->isDestructable(wall)) continue;
            Vec2 way = wall->globalPosition() - globalPosition();
            // The longer axis decides: a wall at (12, -5) gives (1, 0). The first wall that can be
            // broken ends the search, so one event is sent.
            bool aside = std::abs(way.x) > std::abs(way.y);
            return tell(STICK, aside ? Vec2(way.x > 0 ? 1 : -1, 0) : Vec2(0, way.y > 0 ? 1 : -1));
        }
}

// ---- the host's decisions, carried out on every peer ----

void Mine::tell(DropEvent event, Vec2 direction) {
    PackedByteStream out;
    // onDropEvent reads these in the same order.
    out.encodeU8(event);
    out.encodeVector(direction);
    dropEvent(out.data);
}

void Mine::onDropEvent(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    auto what = in.decodeU8();
    Vec2 direction = in.decodeVector();
    // ARM is the last event of the enum, so a larger number is unknown. Nothing has been changed
    // yet when an event is turned down.
    if (!in.ok() || what > ARM || !direction.isFinite())
        return net().refuse("the event of a charge", "it is cut short or makes no sense");
    if (what == EXPLODE) return explode(direction);
    if (what == ARM) return activate(0, "HotSound");
    // Nothing is lost by rounding, because watch sends whole steps along one axis.
    stickingTo = Vec2i(direction);
    activate(STICKY_FUSE_SECONDS, "StickSound");
}

void Mine::activate(double fuse, const char* sound) {
    activated = true;
    untilExplosion = maxUntilExplosion = fuse;
    child<Sound>(sound)->startSound();
    showState();
}

void Mine::explode(Vec2 direction) {
    // A second event for the same charge must not cause another blast.
    if (isDying()) return;
    int size = sizeFor(teamId());
    auto blast = makeScene<MiningBlast>("content/shared/explosions/MiningBlast");
    // 100 gives "Tech", 0 and 1 give the plain blast, and 2 to 4 give "Upgrade1" to "Upgrade3".
    blast->bangType = size == LARGEST_KIND ? "Tech" : size > 1 ? "Upgrade" + std::to_string(size - 1) : "";
    blast->setPosition(position());
    parent()->add(blast);
    if (Network->isServer()) {
        if (Level->map) breakRock(direction);
        Backend->event("gadget_used", {{"gadget", "blastMining"}});
    }
    GameWorld->incrementRunStat("blastcharges_used", teamId());
    GameWorld->incrementAchievementStat("blastcharges_used", lastCarriedPlayerId);
    free();
}

void Mine::breakRock(Vec2 direction) const {
    // A radius of 2 gives a stuck charge 2 * 2^1.6, rounded to 6, along its direction. A round
    // hole moves 0.8 * 2 = 1.6 tiles ahead after an impact; a fuse sends no direction, so its hole
    // stays centred on the charge.
    double radius = Data->ofOr(teamId(), ".blastmining.radius", 2).real();
    if (sticks())
        Level->map->damageTileDirection(globalPosition(), stickingTo,
                                        int(std::lround(2 * std::pow(radius, 1.6))), teamId(),
                                        BLAST_DELAY_SECONDS);
    else
        Level->map->damageTileCircleArea(globalPosition(), radius, teamId(), BLAST_DELAY_SECONDS,
                                         direction * radius * IMPACT_OFFSET_SHARE *
                                             GameWorldService::TILE_SIZE);
}

// ---- pictures ----

void Mine::showState() {
    // Freezing it here rather than in onDropEvent also covers a stuck charge that is read from a
    // save.
    if (sticks() && isSimulatedHere()) setFrozen(true);
    int size = sizeFor(teamId());
    std::string kind = "_" + std::to_string(size);
    sprite->play((activated ? "activated" : "normal") + kind);
    for (Node2D* line : {focusSprite, carrySprite}) as<AnimatedSprite>(line)->play("normal" + kind);
    adhesion->setVisible(sticks());
    // The claws have frames 0 to 4, so the largest kind borrows frame 1.
    adhesion->setFrame(size == LARGEST_KIND ? 1 : size);
    blink();
}

void Mine::blink() {
    // The blinking speeds up from 0.3 to 2 as the fuse burns, with 1.15 at half time. The lower
    // limit avoids a division by zero when there is no fuse.
    double burnt = 1 - untilExplosion / std::max(maxUntilExplosion, 0.01);
    sprite->setSpeed(maxUntilExplosion > 0 ? 0.3 + 1.7 * burnt : 1);
    // The claws turn with the charge, so its own rotation is taken off to keep them pointing at
    // the wall.
    adhesion->setRotation(Vec2(stickingTo).angle() - rotation());
}
// One beep for each round of the blinking, so the beeps quicken with the lamp.
void Mine::beep(int frame) {
    if (frame == 0 && untilExplosion > 0) child<Sound>("CountdownSound")->startSound();
}

void Mine::keep(SaveRecord& save) {
    Super::keep(save);
    save("activated", activated)("untilExplosion", untilExplosion)("maxUntilExplosion", maxUntilExplosion);
    save("stickingTo", stickingTo).forSaves("playerId", lastCarriedPlayerId);
    // A charge that is read before it enters the tree is drawn later, by onReady.
    if (save.isReading() && isInTree()) showState();
}
