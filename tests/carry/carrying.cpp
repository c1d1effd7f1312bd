// Carryables on one machine: who carries them, what moves them, and how they are delivered.
#include "content/drop/Drop.h"
#include "content/drop/DropEnterTrigger.h"
#include "content/shared/CarryInfluence.h"
#include "content/shared/ResourceGrabber.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "systems/data/Content.h"
#include "tests/carry/Diggers.h"

namespace {
struct Target : Node2D, DropTarget { // takes a drop at once, as a shredder does
    NODE(Target, Node2D)
public:
    int arrivals = 0;
    Vec2 dropTarget() const override { return globalPosition(); }
    // Shrinking the drop leads to the credit for team1, and the counter shows whether the arrival
    // is told just once.
    void arrived(Drop* drop) override {
        ++arrivals;
        Level->drops->networkShrink(drop, "team1");
    }
};
REGISTER(Target, c) {}
struct Alone : Diggers {
    Alone() : Diggers(0) { on(0); }
    // The Tarrow gets no peer id or authority here, and is registered last, when its player, team
    // and kind are set.
    Tarrow* join(const std::string& player, const std::string& kind = "tarrow1") {
        auto tarrow = tree().root()->add(make<Tarrow>());
        tarrow->playerId = player, tarrow->teamId = "team1", tarrow->techId = kind;
        Tarrows->registerTarrow(tarrow);
        return tarrow;
    }
    // REQUIRE ends the test here if no Drop was spawned, so callers can use the result unchecked.
    Drop* spawn(const std::string& type, Vec2 at = {0, -40}) {
        auto drop = as<Drop>(Level->drops->networkSpawn({.type = type, .position = at}));
        REQUIRE(drop);
        steps(1);
        return drop;
    }
    static int64_t count(std::string_view key) { return Data->ofOr(key, 0).whole(); }
};
} // namespace

TEST_CASE("a drop remembers the player who carries it, or the next one if that player lets go") {
    Alone game;
    Drop* drop = game.spawn("iron");
    Tarrow *one = Diggers::tarrow(0), *two = game.join("player2");
    drop->setCarriedBy(one);
    // While player1 still holds the drop, a second carrier doesn't replace the remembered one; the
    // name passes on only when player1 lets go.
    drop->setCarriedBy(two);
    CHECK(drop->teamId() == "team1");
    CHECK(drop->lastCarriedPlayerId == "player1");
    drop->freeCarry(one);
    CHECK(drop->lastCarriedPlayerId == "player2");
    CHECK(drop->carrierCount() == 1);
    // The drop isn't told, and must find out by itself within two steps that its carrier is gone.
    Tarrows->unregisterTarrow(two), two->free(); // leaves the game without letting go
    game.steps(2);
    CHECK(!drop->isCarried());
    CHECK(drop->maySleep());
    CHECK(drop->lastCarriedPlayerId == "player2");
}

TEST_CASE("a drop stays in focus until every focus call is undone, or until it flies home by itself") {
    Alone game;
    Drop* drop = game.spawn("iron");
    // Focus is counted: two calls less one leave one. setIndependent() clears the rest without a
    // matching unfocusCarry().
    drop->focusCarry(Diggers::tarrow(0));
    drop->focusCarry(Diggers::tarrow(0));
    drop->unfocusCarry(Diggers::tarrow(0));
    CHECK(drop->focussed);
    drop->setIndependent(true);
    CHECK(!drop->focussed);
}

TEST_CASE("a physics override of a drop ends with its creator, and the one below it applies again") {
    Alone game;
    Drop* drop = game.spawn("iron");
    double own = drop->linearDamping;
    Tarrow *one = Diggers::tarrow(0), *two = game.join("player2");
    drop->addPhysicsOverride({.creator = one, .linearDamp = 2, .angularDamp = 2});
    // Overrides are laid over each other field by field: the later one wins where it sets a value,
    // 5 over 2, and the angular damping it leaves out still comes from the first.
    drop->addPhysicsOverride({.creator = two, .linearDamp = 5, .gravityScale = 0});
    drop->setCarriedBy(two);
    CHECK(drop->linearDamping == 5);
    CHECK(drop->angularDamping == 2);
    CHECK(drop->gravityScale == 0);
    // This ends both the carrying and the override of that player. Gravity goes back to 1, as the
    // remaining override doesn't set it.
    drop->freeByPlayerId("player2");
    CHECK(!drop->isCarried());
    CHECK(drop->linearDamping == 2);
    CHECK(drop->gravityScale == 1);
    drop->removePhysicsOverride(one);
    CHECK(drop->linearDamping == own);
}

TEST_CASE("a pause halts loose drops, and they fall on at the same speed afterwards") {
    Alone game;
    Drop* drop = game.spawn("iron", {0, -200});
    game.steps(20);
    Vec2 at = drop->position(), velocity = drop->velocity();
    GameWorld->pause(true);
    game.steps(30);
    CHECK(drop->position() == at);
    GameWorld->unpause();
    // The speed is compared before the next step, because gravity would change it there.
    CHECK(drop->velocity() == velocity);
    GameWorld->pause(true);
    drop->setIndependent(true); // loads on their way to the Kolv fly on during a pause
    game.steps(5);
    CHECK(drop->position() != at);
}

TEST_CASE("a delivered drop floats to its target and is added to the stock once, when it has arrived") {
    Alone game;
    Drop* drop = game.spawn("sand");
    auto target = tree().root()->add(make<Target>());
    target->setPosition({40, -100});
    Diggers::tarrow(0)->attachCarry(drop);
    CHECK(drop->isCarried());
    CHECK(Alone::count("inventory.floatingsand") == 1);
    CHECK(Alone::count("inventory.totalsand") == 1);

    drop->floatToDropTarget(target);
    CHECK(!drop->isCarried());
    Diggers::tarrow(0)->attachCarry(drop); // too late to catch the drop again
    CHECK(!drop->isCarried());
    Weak<Drop> alive = drop;
    // Waits ten seconds at most, but stops at the step of the arrival, since the credit below is
    // timed from there.
    for (int i = 0; i < 600 && target->arrivals == 0; ++i) game.steps(1);
    CHECK(target->arrivals == 1);
    CHECK(Alone::count("inventory.floatingsand") == 0);
    // The drop is already shrinking since arrived(), so neither of these calls may lead to a
    // second credit.
    drop->shred("team1");
    drop->remove();
    // The credit is booked when the shrinking ends, between 20 and 23 steps after the arrival, and
    // the drop is gone at most 20 steps later.
    game.steps(20);
    CHECK(Alone::count("team1.inventory.sand") == 0);
    game.steps(3);
    CHECK(Alone::count("team1.inventory.sand") == 1);
    CHECK(Alone::count("team1.inventory.totalsand") == 1);
    game.steps(20);
    CHECK(!alive);
    CHECK(Alone::count("inventory.floatingsand") == 0);
    CHECK(Alone::count("team1.inventory.sand") == 1);
}

TEST_CASE("a save credits a shrinking drop to the stock, and the drop isn't credited again") {
    Alone game;
    Drop* drop = game.spawn("iron", {100, -100});
    drop->shrink("team2");
    game.steps(2);
    CHECK(drop->position().distanceTo({100, -100}) < 5); // the drop stays where it is, as it has no target
    // The drop itself is no longer saved, so without bookOpenCredits() a save made now would hold
    // neither the drop nor its credit.
    CHECK(!drop->isIn("saveable"));
    Level->drops->bookOpenCredits();
    CHECK(Alone::count("team2.inventory.iron") == 1);
    // This is long enough for the shrinking to end, where the credit would otherwise be booked a
    // second time.
    game.steps(60);
    CHECK(Alone::count("team2.inventory.iron") == 1);
}

TEST_CASE("a drop from a save keeps its id and its carrier, and isn't counted again") {
    Alone game;
    Drop* drop = game.spawn("water");
    Diggers::tarrow(0)->attachCarry(drop);
    Dict saved = drop->serialize();
    int uid = drop->UID;
    drop->freeNow();
    // Clears what the Tarrow still lists, so that the carrying found below can come only from the
    // saved data.
    Diggers::tarrow(0)->carriedCarryables.clear();

    auto restored = makeScene<Drop>("content/drop/water/WaterDrop");
    Level->drops->loadDrop(restored);
    restored->deserialize(saved);
    game.steps(2);
    CHECK(Level->drops->getDrop(uid) == restored);
    CHECK(restored->isCarriedBy(Diggers::tarrow(0)));
    CHECK(Alone::count("inventory.totalwater") == 1);
    Diggers::tarrow(0)->dropCarry(restored);
    CHECK(!restored->isCarried());
}

TEST_CASE("a pull on a drop fades in five seconds, waits while the drop is carried, and leaves no trace") {
    Alone game;
    Drop* drop = game.spawn("iron", {0, -300});
    double damping = drop->angularDamping;
    Tarrow* puller = game.join("player2", "tarrow2");
    puller->pullsLoads = true;
    auto influence = drop->getOrCreateCarryInfluence(puller);
    influence->strength = 1;
    CHECK(drop->gravityScale == 0);
    // 290 steps are 4.83 seconds, just before the end of the fade, and the 20 after them pass the
    // five seconds.
    game.steps(290);
    CHECK(drop->hasCarryInfluence());
    game.steps(20);
    CHECK(!drop->hasCarryInfluence());
    CHECK(drop->gravityScale == 1);
    CHECK(drop->angularDamping == damping);

    influence = drop->getOrCreateCarryInfluence(puller);
    influence->strength = 1;
    puller->attachCarry(drop);
    // The pull is told to end while the drop is carried, so it may go only after dropCarry().
    influence->dissolve();
    game.steps(5);
    CHECK(drop->hasCarryInfluence());
    puller->dropCarry(drop);
    game.steps(2);
    CHECK(!drop->hasCarryInfluence());

    auto bundle = Level->drops->add(makeScene<Bundle>(content::BUNDLE));
    bundle->addCarryable(drop, 2);
    CHECK(drop->linearDamping == 4);
    // A drop can leave from either side: exitBundle() gives the damping back and takes the drop
    // off the members, and freeing the bundle further down ends the influence of a drop still in
    // it.
    drop->getCarryInfluence()->exitBundle();
    CHECK(drop->linearDamping == 0);
    CHECK(bundle->members().empty());
    bundle->addCarryable(drop, 2);
    bundle->freeNow();
    game.steps(3);
    CHECK(!drop->hasCarryInfluence());
    CHECK(drop->angularDamping == damping);
}

TEST_CASE("a grabber takes the first drop of its kind that belongs to a team") {
    Alone game;
    auto grabber = make<ResourceGrabber>();
    grabber->dropType = "iron";
    auto shape = make<Shape>();
    shape->setCircle(20);
    grabber->add(shape);
    grabber->setPosition({300, -30});
    grabber->setMask(layerBit(Const::LAYER_KOLV_DROP));
    tree().root()->add(grabber);
    int grabbed = 0;
    grabber->grabbedResource.connect(grabber, [&] { ++grabbed; });

    // All three begin 10 away from the grabber, inside its circle of 20, so only kind and team
    // decide.
    std::vector<Drop*> drops{game.spawn("sand", {290, -30}), game.spawn("iron", {300, -20}),
                             game.spawn("iron", {310, -30})};
    drops[0]->setTeam("team1");
    game.steps(5);
    CHECK(!grabber->spent); // only the sand belongs to a team
    // This iron gets its team outside the circle and then enters with it. The other iron stays
    // without a team and must not be taken.
    drops[2]->setPosition({400, -30});
    drops[2]->setTeam("team1");
    game.steps(2);
    drops[2]->setPosition({310, -30});
    game.steps(60);
    CHECK(grabbed == 1);
    CHECK(grabber->teamId == "team1");
    CHECK(Alone::count("inventory.floatingiron") == 1);
    CHECK(!drops[0]->independent);
}

namespace {
struct Picky : Tarrow { // carries only gadgets, and only from near by
    NODE(Picky, Tarrow)
public:
    bool canCarry(const Carryable& carryable) const override { return carryable.carryableType == "gadget"; }
    double carryReach() const override { return 20; }
};
REGISTER(Picky, c) {}
struct Rooted : Drop { // can't be carried while it is fixed
    NODE(Rooted, Drop)
public:
    bool sitsFast = false;
    bool canFocusCarry(std::string_view) const override { return !sitsFast; }
};
REGISTER(Rooted, c) {}
} // namespace

TEST_CASE("a Tarrow picks up the nearest thing that its kind wants, within its own reach") {
    Alone game;
    auto tarrow = tree().root()->add(make<Picky>());
    tarrow->playerId = "player3", tarrow->teamId = "team1";
    Tarrows->registerTarrow(tarrow);
    Drop *ore = game.spawn("iron", {4, 0}), *far = game.spawn("gadget", {30, 0}),
         *near = game.spawn("gadget", {0, 15});
    // Frozen drops don't fall, so the distances hold, and filling the list by hand means that
    // nothing has to be found by touch first.
    for (Drop* drop : {ore, far, near}) drop->setFrozen(true), tarrow->carryables.emplace_back(drop);
    // The ore is nearest at 4 but of the wrong kind, and far lies at 30, beyond the reach of 20,
    // so near at 15 is left.
    CHECK(tarrow->pickupHold());
    CHECK(near->isCarriedBy(tarrow));
    // One gadget is already carried and the other is out of reach, so there is nothing to take
    // until far moves to 19.
    CHECK(!tarrow->pickupHit());
    far->setPosition({19, 0});
    CHECK(tarrow->pickupHit());
    CHECK(tarrow->carriedCarryables.size() == 2);
}

TEST_CASE("a thing that is stuck can't be picked up by a late press") {
    Alone game;
    auto thing = tree().root()->add(make<Rooted>());
    Level->drops->trackDrop(thing);
    thing->sitsFast = true;
    // attachCarry() has to ask canFocusCarry() itself, because sitsFast changes nothing else.
    Diggers::tarrow(0)->attachCarry(thing);
    CHECK(!thing->isCarried());
    thing->sitsFast = false;
    Diggers::tarrow(0)->attachCarry(thing);
    CHECK(thing->isCarried());
}
