// The offers for a find from a chamber, for each player.
#include "game/Offers.h"
#include "tests/run/Run.h"

namespace {
// A small tree in which slots are scarce. What "addslots" provides, "takeslots" uses up: thorns
// and plates compete for the one core, and each player has one place for a suit gadget. "still"
// needs a limit that no team gets, so it must never be offered.
constexpr const char* TREE = R"(tarrow1:
  type: tarrow
  scenes:
    tarrow: content/tarrow/tarrow1/Tarrow1
  addslots: [tarrowsuit, tarrowsupplement]

kolv1:
  type: kolv
  scenes:
    kolv: content/kolv/kolv1/Kolv1
  addslots: [cellar, core]

blaster:
  type: gadget
  takeslots: [tarrowsuit]
  addslots: [blasterplace]

press:
  type: gadget
  takeslots: [cellar]

still:
  type: gadget
  takeslots: [cellar]
  limit: [never]

blasterlight:
  type: supplement
  predecessors: [blaster]
  takeslots: [blasterplace]
  limit: [gadgetsupplements, blasterlight]
  unlockslimits: [blasterlight]

suitlamp:
  type: supplement
  predecessors: [tarrow1]
  takeslots: [tarrowsupplement]

thorns:
  type: supplement
  predecessors: [kolv1]
  takeslots: [core]

plates:
  type: supplement
  predecessors: [kolv1]
  takeslots: [core]

)";

struct Finds : Run {
    Finds() : Run({{"upgrades.yaml", TREE}, {"properties.yaml", "blaster:\n  range: 3\n"}}) {
        auto loadout = loadoutFor(3, 2); // player1 and player3 against player2
        // The small tree lacks the usual primary gadgets, so no Kolv may ask for one.
        for (auto& kolv : loadout->kolvs) kolv->primaryGadgetId.clear();
        start(loadout);
        // Errors from starting with such a reduced tree are dropped here, so that a test counts
        // only its own.
        errors.clear();
        // blasterlight needs this limit, so both teams get it by hand.
        for (auto team : {"team1.gadgetsupplements", "team2.gadgetsupplements"})
            GameWorld->upgradeLimits.emplace_back(team);
    }
    static Ids ids(const Offers& offers) {
        Ids all;
        for (auto& offer : offers) all.push_back(offer->id);
        return all;
    }
    // For lists whose order is not part of the test.
    static Ids sorted(Ids ids) {
        std::ranges::sort(ids);
        return ids;
    }
};
} // namespace

TEST_CASE("a player is offered only what has a free slot") {
    Finds run;
    auto gadgets = [](auto player, auto team) {
        return Finds::sorted(getAvailableArtifactIds("gadget", team, player));
    };
    auto cores = [](auto player, auto team) {
        return Finds::sorted(getAvailableArtifactIds("powercore", team, player));
    };
    // A gadget for the suit belongs to the player and one for the cellar to the team, which shows
    // in the prefix of the id.
    CHECK(gadgets("player1", "team1") == Ids{"player1.blaster", "team1.press"});
    CHECK(cores("player1", "team1") == Ids{"player1.suitlamp", "team1.plates", "team1.thorns"});

    // Takes the suit of player1 and the cellar of team1, the only slots that these gadgets can
    // use.
    GameWorld->addUpgrade("player1.blaster", "team1");
    GameWorld->addUpgrade("press", "team1");
    CHECK(gadgets("player1", "team1").empty());
    // a gadget that one player wears is still offered to a teammate
    CHECK(gadgets("player3", "team1") == Ids{"player3.blaster"});
    // The other team has its own slots, so nothing changes for it.
    CHECK(gadgets("player2", "team2") == Ids{"player2.blaster", "team2.press"});

    // A supplement for a suit gadget is offered to the player who wears the gadget, and only once for a team.
    GameWorld->addUpgrade("player3.blaster", "team1");
    for (std::string player : {"player1", "player3"})
        CHECK(holds(cores(player, "team1"), player + ".blasterlight"));
    // Bought by player1 alone. player3 still wears a blaster with a free place, but the team's
    // limit for this supplement is used up.
    GameWorld->addUpgrade("player1.blasterlight", "team1");
    for (std::string player : {"player1", "player3"})
        CHECK_FALSE(holds(cores(player, "team1"), player + ".blasterlight"));

    CHECK(getAvailableArtifactIds("egg", "team1", "player1").empty());
    // The unknown type "egg" logs the only error of the whole test.
    CHECK(run.takeErrors().size() == 1);
}

TEST_CASE("offers that need the same slot come last, unless the player has set an order") {
    Finds run;
    // The order is drawn at random, so one draw would prove little. thorns and plates both need
    // the core, so one of them has to be last; suitlamp conflicts with neither.
    for (int draw = 0; draw < 20; ++draw) {
        Ids ids = Finds::ids(generateSupplements("team1", "player1"));
        REQUIRE(ids.size() == 3);
        CHECK(ids[2] != "player1.suitlamp");
    }
    // The third argument lists ids that must not be offered again. These two are all there is, so
    // nothing remains.
    CHECK(generateGadgets("team1", "player1", {"player1.blaster", "team1.press"}).empty());
    GameWorld->useCustomSupplementOrder = GameWorld->useCustomGadgetOrder = true;
    // The player's order is followed even though both need the core. The unknown name is skipped,
    // and suitlamp isn't offered because the list doesn't name it.
    GameWorld->customSupplementOrder = {"plates", "nonsense", "thorns"};
    // A custom order doesn't lift limits: "still" is left out although it is listed.
    GameWorld->customGadgetOrder = {"press", "still", "blaster"};
    CHECK(Finds::ids(generateSupplements("team1", "player1")) == Ids{"team1.plates", "team1.thorns"});
    CHECK(Finds::ids(generateGadgets("team1", "player1")) == Ids{"team1.press", "player1.blaster"});
}

TEST_CASE("an offer is found only by its full id and its own type") {
    Finds run;
    auto offer = getOffer("gadget", "player2.blaster");
    REQUIRE(offer);
    CHECK(offer->trId == "blaster");
    CHECK(offer->takeslots == Ids{"player2.tarrowsuit"});
    // The first id has no owner, the second names no upgrade, and the third exists but is a
    // supplement.
    for (auto id : {"blaster", "team1.nonsense", "team1.thorns"}) CHECK_FALSE(getOffer("gadget", id));
}

// Two artilleries would stand in the same place, so a second one is never offered.
TEST_CASE("a second main weapon is offered wherever there is room for one") {
    for (std::string kind : {"kolv1", "kolv2", "kolv3", "kolv4"}) {
        CAPTURE(kind);
        Run run;
        auto loadout = loadoutFor(1);
        loadout->kolvs[0]->kolvId = kind;
        run.start(loadout);
        Ids offers = getAvailableArtifactIds("powercore", "team1", "player1");
        // Offered for every kind of Kolv, which shows that a refusal in the next line isn't due to
        // an empty list.
        CHECK(holds(offers, "team1.kolvsecondlife"));
        CHECK(holds(offers, "team1.kolvtwinweapon") == (kind != "kolv3"));
    }
}

TEST_CASE("supplements that would be useless in this run are not offered") {
    auto supplements = [](int players, bool calm) {
        Run run;
        auto loadout = loadoutFor(players);
        if (calm) loadout->modeConfig.set(Const::MODE_CONFIG_WORLDMODIFIERS, List{"worldmodifiernomonsters"});
        run.start(loadout);
        Ids ids = getAvailableArtifactIds("powercore", "team1", "player1");
        // Keeps only the team's supplements for the Kolv, as the others don't depend on what is
        // tested here.
        std::erase_if(ids, [](auto& id) { return !id.starts_with("team1.kolv"); });
        return ids;
    };
    CHECK(supplements(1, false).size() == 6);
    CHECK(holds(supplements(2, false), "team1.kolvsecondseat"));
    // Without monsters none of the Kolv's supplements is of use, not even those for two players.
    CHECK(supplements(2, true).empty());
}
