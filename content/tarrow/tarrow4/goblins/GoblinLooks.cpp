// The pictures and sounds of a goblin, on every peer.
#include "content/map/Map.h"
#include "content/map/tile/TileBreak.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/PlayerColour.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"

// The file name is put together from the kind of goblin and its player's colour, so
// `isSquadGoblin` and `playerId` must be set before this runs, and it has to run again if either
// changes.
void Goblin::setColor() {
    std::string kind = isSquadGoblin ? "squadgoblin" : "catgoblin";
    sprite->setFrames(
        Sheet::load("content/tarrow/tarrow4/goblins/spriteframes-" + kind + "-" + wornColour(playerId)));
}

void Goblin::voice(std::string_view sound) const { home->voice(sound, isSquadGoblin, globalPosition()); }

// ---- the beginning of a state ----

void Goblin::begin(State before) {
    // `state` is already the new state here, and `before` is the old one. Visibility, sprite and
    // pit are reset first, because the previous state may have hidden the goblin or its sprite, as
    // `slipIn` and `digOut` do.
    setVisible(state != TELEPORTING);
    setDrawOrder(isInCellar ? 0 : 2); // a goblin at work is drawn in front of Tarrows
    sprite->show();
    pit->hide();
    bool goesIn = state == HOPPING_TO_HOLE || state == DISAPPEARING;
    // A goblin enters a hole feet first, even from a wall.
    if (goesIn && surface != VINE_CENTER) surface = FLOOR_TOP;
    // The digging sound goes on if one MINING state follows another. Without this line it would
    // carry on into the next state.
    if (before == MINING && state != MINING) digSound->stopIfPlaying();
    if (before == THROWING) voice("drop");
    // A goblin that is woken by a task goes to another state and makes no sound here.
    if (before == NAPPING && state == CELLAR_WANDER) voice("wake_up");
    // TELEPORTING also follows a fall out of the mine or `digOut`; then no goblin slips into a
    // hole, and this sound is left out.
    bool slipsIn = before == JUMPING_TO_ENTRANCE_HOLE || before == HOPPING_TO_HOLE;
    if (state == TELEPORTING && slipsIn) voice("into_hole");

    if (state == MINING) {
        mineTimer = 0;
        voice("start_dig");
        digSound->startIfNotPlaying();
    } else if (state == HOPPING_FROM_HOLE) {
        // Allows one greeting for each time that the goblin comes out of a hole.
        hasGreeted = false;
        voice("out_from_hole");
        if (isSquadGoblin) home->voice("squad_exit", false, globalPosition());
        throwDirt();
        sprite->restart("hole_exit_start");
    } else if (state == JUMPING_FROM_ENTRANCE_HOLE)
        hopTo(home->cellarPoint(wanderProgress), Goblins::ENTRANCE_HOP_HEIGHT, Goblins::HOLE_HOP_DURATION);
    else if (state == THROW_DELAY)
        face({shaftTop().x - globalPosition().x, 0});
    else if (state == THROWING)
        sinceThrow = 0;
    else if (state == DISAPPEARING) {
        pit->setTint(litRock(Level->map->getBiomeColorByCoord(Level->map->getTileCoord(globalPosition()))));
        pit->show();
        // `digOut` waits in phase 0 until this animation has ended, and only then lets the sprite
        // enter the hole.
        pit->restart("open");
    }
}

// Throws up dirt around the goblin. Goblins of a squad throw up more.
void Goblin::throwDirt() const {
    Map* map = Level->map;
    Vec2i cell = map->getTileCoord(globalPosition());
    int down = GoblinNavigator::down();
    // The angle is -90 degrees if down is 1 and +90 degrees if it is -1, so the dirt flies away
    // from the ground in both kinds of worlds.
    Chips dirt{globalPosition(), -PI / 2 * down, 0.5, 25, 75, 0.5};
    dirt.dirt(Program::current->random.whole(1, 2) * 2, cell, "dirt");
    if (!isSquadGoblin) return;
    dirt.size = 0.75;
    dirt.dirt(Program::current->random.whole(3, 4), cell, "dirt");
    auto dust = makeScene<Node2D>("content/tarrow/tarrow4/goblins/HoleSquadDust");
    if (!dust) return;
    dust->setPosition(globalPosition());
    dust->setTint(map->getBiomeColorByCoord(cell));
    map->addDrop(dust);
}

void Goblin::greet() {
    constexpr double GREET_DISTANCE = 50;
    if (hasGreeted || isInCellar || !isVisible()) return;
    // Looking at the closest Tarrow is enough: if it is too far away, so are the others of the
    // team. `hasGreeted` stays false until one comes near, so the search is repeated until then.
    Tarrow* friendly = Tarrows->getClosestTarrow(globalPosition(), home->teamId());
    if (!friendly || friendly->globalPosition().distanceTo(globalPosition()) > GREET_DISTANCE) return;
    hasGreeted = true;
    voice("greet");
}

// ---- each frame ----

bool Goblin::moves() const {
    // In phase 0 of HOPPING_TO_HOLE the goblin still walks to the middle of the hole with an empty
    // path; from phase 1 on it stays in place.
    if (!path.empty() || (state == HOPPING_TO_HOLE && phase == 0)) return true;
    // In the cellar a goblin stands still while `stateTimer` runs and strolls afterwards. A
    // napping goblin does the reverse: it walks while `napWanderTimer` runs and then sleeps.
    bool strolls = (state == CELLAR_WANDER && stateTimer <= 0) || (state == NAPPING && napWanderTimer > 0);
    return (strolls || state == MOVING_TO_CELLAR_RESOURCE) && wanderProgress != wanderTargetProgress;
}

std::string_view Goblin::pose() const {
    // The order of these checks matters. A hop can happen in the middle of a path while state and
    // surface stay the same, so it is checked before both.
    if (hop) return "jump";
    if (state == FALLING) return "fall";
    if (state == MINING) {
        if (surface == FLOOR_TOP) return "dig_down";
        // A goblin digging at a wall stands if there is rock under its own cell, and otherwise
        // clings to the wall.
        Vec2i below = Level->map->getTileCoord(globalPosition()) + Vec2i(0, GoblinNavigator::down());
        return GoblinNavigator::isSolid(below) ? "dig_side" : "dig_side_wall";
    }
    if (state == THROWING || (state == GRABBING && !isCarrying())) return "dig_side";
    if (state == NAPPING && !moves() && napWanderTimer <= 0) return "sleep";
    if (surface == VINE_CENTER) return "vine_climb_loop";
    if (surface != FLOOR_TOP) return "run_wall";
    return moves() ? "run" : "idle";
}

void Goblin::showPose() {
    bool climbs = surface != FLOOR_TOP && moves() && !hop && !isSquadGoblin;
    // Both lines run in each call, and each starts or stops its sound. So a goblin that changes
    // from a vine to a wall stops one sound as it starts the other.
    climbs&& surface == VINE_CENTER ? vineSound->startIfNotPlaying() : vineSound->stopIfPlaying();
    climbs&& surface != VINE_CENTER ? wallSound->startIfNotPlaying() : wallSound->stopIfPlaying();

    bool standsOnHead = GoblinNavigator::down() < 0;
    bool isOnWall = (surface == WALL_LEFT || surface == WALL_RIGHT) && !hop;
    // On a wall the picture is mirrored by the side of the wall, and turned over when the goblin
    // climbs down. On a vine `facesLeft` is ignored except during a hop.
    sprite->flipX = isOnWall ? surface == WALL_LEFT : facesLeft && (surface != VINE_CENTER || hop);
    sprite->flipY = isOnWall && state != MINING ? !climbsUp : standsOnHead;
    bool showsHole =
        state == HOPPING_FROM_HOLE || state == DISAPPEARING || (state == HOPPING_TO_HOLE && phase > 0);
    // Undoes the speed of -1, at which a goblin climbs down a vine.
    if (showsHole) return sprite->setSpeed(1);
    auto next = pose();
    bool isClinging = next == "run_wall" || next == "vine_climb_loop";
    // With normal gravity this is -1 for climbing down. With inverse gravity the picture is upside
    // down, so climbing up is the direction that plays backwards.
    sprite->setSpeed(next == "vine_climb_loop" && climbsUp == standsOnHead ? -1 : 1);
    if (isClinging && !moves()) {
        sprite->setAnimation(next);
        sprite->stop();
    } else if (next == "jump")
        sprite->ensure(next);
    else
        sprite->play(next);
}
