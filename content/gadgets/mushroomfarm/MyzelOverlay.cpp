/*
 * Lets a mushroom grow on an open side of an overgrown tile, again and again. On the host, frame()
 * counts the cooldown down and grow() looks for a side; the synchronizer is then told, and keep()
 * shows the mushroom where the state is read. A press or a touch leads to used(), which removes
 * the mushroom, feeds the player and, on the host, starts the next cooldown. hasMushroom and
 * direction drive all pictures through showMushroom(). Apart from this, the host heals the damaged
 * tile when a wave ends.
 */
#include "content/gadgets/mushroomfarm/MyzelOverlay.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/math/Shuffle.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(MyzelOverlay, c) {}

namespace {
constexpr double FIRST_LEAST_SECONDS = 1, FIRST_MOST_SECONDS = 2, NO_ROOM_SECONDS = 10;
constexpr double NEXT_LEAST_SECONDS = 30, NEXT_MOST_SECONDS = 50;
constexpr double MUSHROOM_DISTANCE = 16; // from the tile's middle
const std::string ORIGIN = "myzel";

// A second mushroom starts the time of the buff anew, or prolongs it if `stacks` is true.
void strengthen(Tarrow& tarrow, const std::string& property, double amount, double duration, bool stacks) {
    // The buff is looked up by property and origin, so buffs from other sources stay as they are.
    TemporaryBuff* buff = tarrow.getTemporaryBuff(property, ORIGIN);
    if (!buff) return tarrow.addTemporaryBuff(property, amount, duration, ORIGIN);
    // With 20 seconds left and a duration of 30, stacking gives 50, otherwise 30.
    buff->remainingDuration = stacks ? buff->remainingDuration + duration : duration;
    // exchange stores the new amount and returns the old one. The player's value already contains
    // the old amount, so just the difference is added, and by the host alone: from 10 to 15 adds
    // 5.
    double more = amount - std::exchange(buff->amount, amount);
    if (more != 0 && Network->isServer()) Data->changeByInt(tarrow.playerId + "." + property, more);
}
} // namespace

// A property that the team doesn't have counts as 0.
double MyzelOverlay::value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }

void MyzelOverlay::onReady() {
    Style->init(this);
    // The same s gives the same mirroring, frame and first cooldown. The order of the draws
    // matters: another draw in between would change the look of every tile.
    Random dice{uint64_t(s)};
    auto sprite = child<AnimatedSprite>("Sprite");
    sprite->flipX = dice.chance(0.5);
    sprite->flipY = dice.chance(0.5);
    sprite->setFrame(dice.whole(0, sprite->frameCount() - 1));
    cooldown = dice.real(FIRST_LEAST_SECONDS, FIRST_MOST_SECONDS);
    child<Area>("PickupArea")->bodyEntered.connect(this, &MyzelOverlay::touched);
    Data->follow(this, teamId + ".mushroom.autopickup", &MyzelOverlay::setMushroomAutoPickup);
    Data->follow(this, teamId + ".monsters.wavepresent", &MyzelOverlay::waveChanged);
    // Peers don't run frame(), so they never grow a mushroom by themselves.
    setFraming(Network->isServer());
    showMushroom();
}

// ---- on the host: mushrooms grow, and the tile heals ----

void MyzelOverlay::frame(double dt) {
    // The cooldown rests while a mushroom stands.
    if (hasMushroom || (cooldown -= dt) > 0) return;
    grow();
}
void MyzelOverlay::grow() {
    auto tile = as<Tile>(parent());
    if (!tile || !Level->map) return;
    auto ways = Const::DIRECTIONS;
    // ways is a copy in random order, so the first open side found is a random one.
    shuffle(ways, Program::current->random);
    auto& seen = Level->map->getVisibleTileCoords();
    auto open = std::ranges::find_if(ways, [&](Vec2i way) {
        // A side is open if its cell is among the visible ones with a value below 0. A cell that
        // isn't listed there doesn't count.
        auto cell = seen.find(tile->coord + way);
        return cell != seen.end() && cell->second < 0;
    });
    // Set before the test, so a tile without an open side tries again after 10 seconds and not in
    // the next frame.
    cooldown = NO_ROOM_SECONDS;
    if (open == ways.end()) return;
    hasMushroom = true;
    direction = *open;
    appear();
    child<StateSynchronizer>()->changed();
}

void MyzelOverlay::waveChanged(bool isPresent, bool wasPresent) {
    auto tile = as<Tile>(parent());
    // Goes on only at the moment when a wave ends, and only on the host.
    if (!wasPresent || isPresent || !tile || !Level->map || !Network->isServer()) return;
    // A destroyed tile must not come back, and a whole one needs nothing.
    if (tile->health <= 0 || tile->health >= tile->maxHealth) return;
    // Half of the full health is given back, up to the maximum: of 100, 30 becomes 80 and 70
    // becomes 100.
    double health = std::min<double>(tile->maxHealth, tile->health + 0.5 * tile->maxHealth);
    Level->map->networkSetTileHealth(tile->coord, health);
    Level->map->networkSetTileDamage(0, {}, tile->coord);
}

// ---- players pick the mushroom, by a press or a touch ----

void MyzelOverlay::setMushroomAutoPickup(bool on) { child<Area>("PickupArea")->setDetects(on); }
void MyzelOverlay::touched(Body* body) {
    auto tarrow = as<Tarrow>(body);
    // The touch counts just where this player is played, so that the other peers don't use the
    // mushroom a second time.
    if (tarrow && tarrow->isPlayedHere()) use(tarrow);
}

void MyzelOverlay::used(Tarrow* tarrow, int) {
    // This also ends the loop in puff() at its next check.
    hasMushroom = false;
    showMushroom();
    child<Sound>("PickupSound")->startSound();
    child<AnimatedSprite>("Puff")->restart("default");
    // Without a tarrow the mushroom still goes, but nobody gets the buffs.
    if (tarrow) feed(*tarrow);
    if (Network->isServer())
        cooldown = Data->stabilizedRandomFloat(NEXT_LEAST_SECONDS, NEXT_MOST_SECONDS,
                                               "myzelgrowth of " + teamId, 40);
}

void MyzelOverlay::feed(Tarrow& tarrow) const {
    bool stacks = bool(Data->ofOr(teamId, ".mushroom.stack", false));
    double speedTime = value(".mushroomfarm.speedbuffduration"),
           drillTime = value(".mushroomfarm.drillbuffduration"), level = 1;
    strengthen(tarrow, "tarrow.speedbuff", value(".mushroomfarm.speedbuff"), speedTime, stacks);
    strengthen(tarrow, "tarrow.drillbuff", value(".mushroomfarm.drillbuff"), drillTime, stacks);
    // The high grows with each mushroom eaten while it lasts: 1, then 2, then 3. The old buff is
    // left to run out at once, and a new one with the higher level takes its place for the longer
    // of the two durations. MushroomEffectOverlay takes its goal from this property.
    if (auto last = tarrow.getTemporaryBuff("tarrow.highbuff", ORIGIN)) {
        level += last->amount;
        last->remainingDuration = 0;
    }
    tarrow.addTemporaryBuff("tarrow.highbuff", level, std::max(speedTime, drillTime), ORIGIN);
}

// ---- pictures ----

void MyzelOverlay::showMushroom() {
    auto mushroom = child<Node2D>("Mushroom");
    mushroom->setVisible(hasMushroom);
    // Without a mushroom, the area has no shape that a player could touch.
    child<Shape>("PickupArea/Reach")->setOff(!hasMushroom);
    // The positions stay as they were, so the puff that used() plays still comes from where the
    // mushroom stood.
    if (!hasMushroom) return;
    Vec2 way(direction);
    for (auto name : {"Mushroom", "Usable", "PickupArea"})
        child<Node2D>(name)->setPosition(way * MUSHROOM_DISTANCE);
    // The picture stands upright, so a mushroom on the upper side needs no turn: its way has an
    // angle of minus a quarter turn, which this sum makes 0. On the right side it is turned by a
    // quarter.
    mushroom->setRotation(way.angle() + Const::PI_HALF);
    auto puff = child<Node2D>("Puff");
    puff->setPosition(way * (MUSHROOM_DISTANCE + 6));
    puff->setRotation(mushroom->rotation());
}
void MyzelOverlay::appear() {
    showMushroom();
    auto mushroom = child<Node2D>("Mushroom");
    // Starts from nothing; the tween overshoots to 1.5 and settles at 1.
    mushroom->setScale({});
    mushroom->tween()
        .to(mushroom, "scale", Vec2(1.5, 1.5), 0.3)
        .ease(Easing::Quad, Way::In)
        .to(mushroom, "scale", Vec2::ONE, 0.15)
        .ease(Easing::Quad, Way::Out);
    child<Sound>("SpawnSound")->startSound();
    puff();
}
Task MyzelOverlay::puff() {
    auto mushroom = child<Node2D>("Mushroom");
    // Each new mushroom raises crop, which ends the loop of the one before. Without this, a
    // mushroom picked and regrown during a wait would have two loops. Both waits need the check,
    // as the mushroom can go during either.
    for (int own = ++crop;;) {
        co_await seconds(Program::current->random.real(5, 15));
        if (own != crop || !hasMushroom) co_return;
        mushroom->tween()
            .to(mushroom, "scale", Vec2(1.25, 1.25), 1)
            .ease(Easing::Quad, Way::In)
            .wait(0.5)
            .to(mushroom, "scale", Vec2::ONE, 0.15);
        // As long as the swelling and the pause together, 1 and 0.5 seconds, so the spores fly
        // just as the mushroom snaps back.
        co_await seconds(1.5);
        if (own != crop || !hasMushroom) co_return;
        child<AnimatedSprite>("Puff")->restart("default");
        child<Sound>("PuffSound")->startSound();
    }
}

void MyzelOverlay::keep(SaveRecord& save) {
    // Remembered before reading, because only a mushroom that is new here should spring up with
    // its sound; any other state is just shown. Before the overlay is in the tree, this is left to
    // onReady().
    bool had = hasMushroom;
    save("hasMushroom", hasMushroom)("direction", direction)("cooldown", cooldown);
    if (!save.isReading() || !isInTree()) return;
    hasMushroom && !had ? appear() : showMushroom();
}
