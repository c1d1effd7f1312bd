/*
 * Takes a goblin's hole from the first punch to its removal. Its progress only rises, from punches
 * over PUNCHED and DUG to CLOSING, and reach is the gate for each such step: it plays the effects,
 * lets showProgress set up the picture and tells the team's goblins. Each frame then continues the
 * present stage, by digging out, by checking the finished hole or by closing it. Every peer plays
 * these stages, but only the host decides that a hole must close.
 */
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/tile/TileBreak.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/PlayerColour.h"
#include "content/tarrow/tarrow4/Tarrow4GameplaySettings.h"
#include "content/tarrow/tarrow4/goblins/GoblinVine.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"

REGISTER(GoblinBurrow, c) { c.field("teamId", &GoblinBurrow::teamId); }

namespace {
constexpr int LAST_CREATE_FRAME = 10, HOLE_VINE_TILE_RANGE = 5;
constexpr double DIG_DELAY = 2, HOLE_VANISH_TIMEOUT = 300, HOLE_STABILITY_CHECK_INTERVAL = 2; // seconds
} // namespace

void GoblinHoleState::keep(SaveRecord& save) {
    save("UID", UID)("playerId", playerId)("progress", progress).forPeers(spot);
}

void GoblinBurrow::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    digger = child<AnimatedSprite>("SpriteGoblin");
    vine = child<GoblinVine>("Vine");
    digger->frameShown.connect(this, [this](int frame) {
        // While the goblin digs itself out, dirt flies at frames 10, 15, 20 and so on. The same
        // pictures are used to fill up the hole, but then progress is CLOSING and no dirt flies.
        if (progress == PUNCHED && frame > 5 && frame % 5 == 0) dirt(4);
    });
    for (auto group : {"saveable", "goblin_holes"}) join(group);
}
void GoblinBurrow::onReady() {
    if (!teamId.empty()) join(teamId + "-goblin_holes");
    Style->init(this);
    updateStyleColor();
    later([this] { // drawn behind the drops
        // The hole takes the place of the drops among the siblings: with drops at 3 and the hole
        // at 7, the hole moves to 3 and the drops come after it. A hole that is already before
        // them stays.
        if (Node* drops = parent()->child("Drops"); drops && drops->index() < index())
            moveToIndex(drops->index());
    });
    showProgress();
}

Vec2i GoblinBurrow::cell() const { return Level->map->getTileCoord(globalPosition()); }
Goblins* GoblinBurrow::goblins() const { return Goblins::of(teamId); }
GoblinHoleState GoblinBurrow::now() const {
    GoblinHoleState state = *this;
    state.spot = globalPosition();
    return state;
}

void GoblinBurrow::updateStyleColor() {
    sprite->setTint(litRock(Level->map->getBiomeColorByCoord(cell())));
    digger->setFrames(
        Sheet::load("content/tarrow/tarrow4/goblins/spriteframes-goblinhole-" + wornColour(playerId)));
}

void GoblinBurrow::keep(SaveRecord& save) {
    GoblinHoleState::keep(save);
    save.as("generic", 150)("vanish_timer", vanishTimer);
    // Outside the tree this stops here, as onReady will join the team's group and show the
    // progress.
    if (!save.isReading() || !isInTree()) return;
    // When a save is read, the hole gets its team only after it has entered the tree.
    join(teamId + "-goblin_holes");
    updateStyleColor();
    showProgress();
}

// ---- punches ----

// Counts a punch. The player's peer shows it at once; the host counts it, too, and tells all others.
void GoblinBurrow::receivePunch() {
    vanishTimer = 0;
    dirt(4);
    // Punches after the last needed one still throw dirt and are reported, but change nothing.
    if (progress < PUNCHED) reach(uint8_t(progress + 1));
    if (Goblins* all = goblins()) all->punched(*this);
}

void GoblinBurrow::reach(uint8_t next) {
    // News that is late or comes twice has no effect, so sounds and dirt aren't repeated. Steps
    // may be skipped: a hole that goes straight to DUG makes no sound of creation.
    if (next <= progress || next > CLOSING) return;
    uint8_t before = std::exchange(progress, next);
    if (before < PUNCHED && next == PUNCHED) {
        child<Sound>("HoleCreatedSound")->startSound();
        dirt(8);
        Level->map->spawnTileBreakParticles(cell(), globalPosition(), Vec2::UP, "default", false, false);
        if (Network->isServer()) closeUnfinishedNeighbours();
    }
    if (next == CLOSING) {
        // A hole that is closing is no longer saved, so it can't come back half closed.
        quit("saveable");
        dirt(8);
        vine->growTo(0);
        // Only a finished hole is filled up by a goblin; close reads this later, when progress no
        // longer tells what the hole was.
        isFilledUp = before == DUG;
    }
    showProgress();
    if (Goblins* all = goblins()) all->holeChanged(*this);
}

void GoblinBurrow::showProgress() {
    punchCount = std::min(int(progress), Tarrow4GameplaySettings::HOLE_TOTAL_PUNCHES);
    digAnimationPending = progress == PUNCHED;
    holeState = progress == DUG ? DUG_OUT : INCOMPLETE;
    // A closing hole keeps its digger and isDigging as they are, because close needs them to tell
    // how far it has come.
    if (progress == CLOSING) return;
    isDigging = false;
    digDelay = DIG_DELAY;
    digger->hide();
    if (progress == DUG) return open();
    sprite->setAnimation("create");
    // Spreads the frames 0 to 10 over the punches, rounded down: if four punches were needed, the
    // first would show frame 2 and the last frame 10.
    sprite->setFrame(punchCount * LAST_CREATE_FRAME / Tarrow4GameplaySettings::HOLE_TOTAL_PUNCHES);
}

void GoblinBurrow::closeUnfinishedNeighbours() {
    tree().each<GoblinBurrow>("goblin_holes", [&](GoblinBurrow& other) {
        Vec2i apart = other.cell() - cell();
        // Looks at the eight cells around this one and its own cell. Holes that are already
        // punched through stay.
        if (&other != this && other.progress < PUNCHED && std::abs(apart.x) <= 1 && std::abs(apart.y) <= 1)
            other.reach(CLOSING);
    });
}

void GoblinBurrow::pulse() {
    Tween& shake = sprite->tween();
    // Five steps of 0.03 seconds, which get smaller and end at 0, so the sprite is back in its
    // place after 0.15 seconds.
    for (double x : {1.0, -1.0, 0.5, -0.5, 0.0}) shake.to(sprite, "position", Vec2(x, 0), 0.03);
}

void GoblinBurrow::dirt(int count) const {
    Chips{globalPosition(), 0, PI, 60, 130, 0.7}.dirt(count, cell(), "dirt");
}

// ---- each frame ----

void GoblinBurrow::frame(double dt) {
    if (progress == PUNCHED)
        digOut(dt);
    else if (progress == CLOSING)
        close();
    else if (progress == DUG) {
        structuralCheckTimer -= dt;
        vanishTimer += dt;
        if (structuralCheckTimer > 0) return;
        structuralCheckTimer = HOLE_STABILITY_CHECK_INTERVAL;
        // Every peer measures the vine again, since the rock below may have been dug away or
        // filled in.
        vine->extendTo(openCellsBelow());
        if (Network->isServer()) lookAfter();
    }
}

void GoblinBurrow::digOut(double dt) {
    digDelay -= dt;
    if (digDelay > 0) return;
    // The first call after the delay only starts the animations; later calls wait for their end.
    // Showing PUNCHED has reset isDigging, so this happens once.
    if (!std::exchange(isDigging, true)) {
        child<Sound>("GoblinDiggingOutHoleSound")->startSound();
        digger->show();
        digger->restart("digging_out");
        return sprite->restart("digging_out");
    }
    if (!digger->isPlaying()) reach(DUG);
}

void GoblinBurrow::open() {
    sprite->setAnimation("dug_out");
    sprite->stop(); // this peer may still show the goblin that digs
    // A random start spreads the checks of many holes over different frames, as after a save is
    // read.
    structuralCheckTimer = Program::current->random.real(0, HOLE_STABILITY_CHECK_INTERVAL);
    vine->extendTo(openCellsBelow());
}

// Closes the hole: the vine is pulled in, and a goblin fills up a finished hole.
void GoblinBurrow::close() {
    // Called each frame, this goes one step further whenever the vine is in and the sprite stands
    // still. A finished hole first plays the digging backwards, then the closing animation, and is
    // then freed. An unfinished one in which nobody digs starts with the closing animation.
    if (vine->currentHeight > 0 || sprite->isPlaying()) return;
    bool isBegun = isDigging || digger->isVisible();
    if (!isBegun) child<Sound>("HoleClosedSound")->startSound();
    if (std::exchange(isFilledUp, false)) {
        digger->show();
        for (auto part : {digger, sprite}) part->setSpeed(-1), part->restart("digging_out");
    } else if (!std::exchange(isDigging, true)) {
        digger->hide();
        // Filling up has left the speed at -1, with which the hole would open instead of close.
        sprite->setSpeed(1);
        sprite->restart("close");
    } else
        free();
}

// ---- on the host: checks whether it can stay ----

void GoblinBurrow::lookAfter() {
    Goblins* all = goblins();
    // While goblins use the hole, it stays even if it has become unstable. Otherwise it goes after
    // 300 seconds without use, or at the first check that finds no support.
    if (all && all->isUsed(*this))
        vanishTimer = 0;
    else if (vanishTimer >= HOLE_VANISH_TIMEOUT || !isStable())
        reach(CLOSING);
}

int GoblinBurrow::openCellsBelow() const {
    int count = 0;
    Vec2i below(0, GoblinNavigator::down());
    while (count < HOLE_VINE_TILE_RANGE && Level->map->isTileEmpty(cell() + below * (count + 1))) ++count;
    return count;
}

// True if there is ground not far below the hole, or if the hole's vine hangs beside a wall.
bool GoblinBurrow::isStable() const {
    // The cell may have been filled with rock, as when the panels of the hall change.
    if (!Level->map->isTileEmpty(cell())) return false;
    int down = GoblinNavigator::down(), length = openCellsBelow();
    // A count below 5 means that something other than empty space stopped it, so there is ground.
    if (length < HOLE_VINE_TILE_RANGE) return true;
    for (int i = 1; i <= length; ++i)
        for (int side : {-1, 1})
            if (GoblinNavigator::isSolid(cell() + Vec2i(side, i * down))) return true;
    // Here the length is 5, so this is the sixth row below the hole. Rock there counts straight
    // below the vine's end or diagonally beside it.
    auto end = cell() + Vec2i(0, (length + 1) * down);
    return std::ranges::any_of(std::initializer_list{-1, 0, 1},
                               [&](int side) { return GoblinNavigator::isSolid(end + Vec2i(side, 0)); });
}
