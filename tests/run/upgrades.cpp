// Upgrades that join a run: the game's own tree, and every rule for limits, slots, suits, prices and repeats.
#include "content/map/Map.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Translations.h"
#include "stages/level/LevelStage.h"
#include "tests/Price.h"
#include "tests/run/Run.h"
#include <sanitizer/allocator_interface.h>

namespace {
// A small tree with every kind of record.
constexpr const char* TREE = R"(tarrow1:
  type: tarrow
  scenes:
    tarrow: content/tarrow/tarrow1/Tarrow1
  addslots: [tarrowsuit, tarrowsupplement]
  propertychanges:
    - drill.power=5

kolv1:
  type: kolv
  scenes:
    kolv: content/kolv/kolv1/Kolv1
  addslots: [cellar, cellar]
  propertychanges:
    - kolv.maxhealth=800

blaster:
  type: gadget
  takeslots: [tarrowsuit]
  addslots: [blasterplace]
  scenes:
    tarrowsuit: things/Thing
    cellar: things/Thing
    mineshaft: things/Thing
  propertychanges:
    - blaster.range+=1

blasterspeed:
  predecessors: [blaster]
  cost: iron=1

blasterlight:
  type: supplement
  takeslots: [blasterplace]
  limit: [gadgetsupplements, blasterlight]

drill1:
  predecessors: [tarrow1]
  limit: [mining]
  unlockslimits: [depth]
  cost: iron=10
  propertychanges:
    - drill.power+=2
  repeatable:
    - times=3
    - cost.iron*=1.5
    - maxcost.iron=20
    - property.drill.power*=2

drill2:
  predecessors: [drill1]
  limit: [mining]

deepdrill:
  predecessors: [drill1]
  limit: [mining, depth]

armour:
  predecessors: [kolv1, nobodys]
  predecessorsany: true
  locks: [glass]
  unlockslimits: [polish]

nobodys:
  predecessors: [kolv1]
  limit: [never]

glass:
  predecessors: [kolv1]

polished:
  predecessors: [armour]
  limit: [polish]

peaceful:
  predecessors: [kolv1]
  excludelimit: [hostile]

)";
// The values before any upgrade. The blaster adds 1 to its range, which gives 4, and drill1 first
// raises the power from 5 to 7.
constexpr const char* RULES = "drill:\n  power: 5\nblaster:\n  range: 3\n";

// A run in which the small tree, its properties and one plain scene replace the game's own
// content. Tests can therefore name exact prices and values that don't change with the game.
struct SmallTree : Run {
    SmallTree(int players = 1, int teams = 1)
        : Run({{"upgrades.yaml", TREE}, {"properties.yaml", RULES}, {"things/Thing.yaml", "class: Node2D"}}) {
        auto loadout = loadoutFor(players, teams);
        // The small tree has no main gadget, so the loadout must not name one.
        for (auto& kolv : loadout->kolvs) kolv->primaryGadgetId.clear();
        start(loadout);
        // Tests count the errors that they cause themselves, so those of the start are dropped.
        errors.clear();
        // No record of the tree opens this limit, but blasterlight needs it.
        GameWorld->upgradeLimits.push_back("team1.gadgetsupplements");
    }
};
} // namespace

TEST_CASE("every upgrade in the tree can be bought, is paid once and adds its scenes") {
    Run run;
    auto hud = tree().root()->add(make<TestHud>());
    hud->teamId = "team1";
    hud->playerId = "player1";
    hud->join("hud");
    run.start();
    for (auto id : {"laser", "relichunt"}) GameWorld->addUpgrade(id, "team1"); // a weapon and a game mode
    int asked = 0, bought = 0, refused = 0;
    GameWorld->upgradeBought.connect(hud, [&] { ++bought; });
    GameWorld->upgradeError.connect(hud, [&] { ++refused; });
    // Each purchase can open others, so the offers are gathered anew until a pass finds nothing to
    // buy.
    for (bool found = true; found;) {
        found = false;
        // The ids are collected first, because a purchase changes GameWorld->upgrades, which must
        // not happen while looping over it.
        Ids offered;
        for (auto [id, record] : GameWorld->upgrades)
            if (!holds(GameWorld->boughtUpgrades, id) && GameWorld->isUpgradeAddable(id))
                offered.push_back(id);
        for (auto& id : offered) {
            CAPTURE(id);
            if (!GameWorld->isUpgradeAddable(id)) continue; // another purchase may have excluded this one
            ++asked;
            // A copy, as the purchase can change the price in the record of a repeatable upgrade,
            // while the check afterwards needs the price that was asked.
            auto cost = (*GameWorld->upgrades.find(id))->cost;
            for (auto resource : {"iron", "water", "sand"})
                Data->apply(std::string("team1.inventory.") + resource, 0);
            // The team owns exactly the price. A remainder of 0 then shows that it was paid in
            // full and only once.
            for (auto& [resource, amount] : cost) Data->apply("team1.inventory." + resource, amount);
            Data->apply("team1.kolv.health", 10);
            GameWorld->buyUpgrade(id, "team1", "player1");
            for (auto& [resource, amount] : cost) CHECK(Data->getInventory(resource, "team1") == 0);
            found = true;
        }
    }
    CHECK(asked > 30);
    // Each purchase must be announced by one signal, and none may be refused although the upgrade
    // was addable.
    CHECK(bought == asked);
    CHECK(refused == 0);
    // Searches a node and everything below it for a scene. The lambda gets itself as its first
    // argument, since it has no other way to call itself.
    auto stands = [](auto& stands, const Node* node, const std::string& scene) -> bool {
        return node->scenePath() == scene || std::ranges::any_of(node->children(), [&](auto& child) {
                   return stands(stands, child.get(), scene);
               });
    };
    // The scenes are looked for only after all purchases, so one that a later purchase removed
    // would be noticed too.
    for (auto& id : GameWorld->boughtUpgrades)
        for (auto& [slot, scene] : (*GameWorld->upgrades.find(id))->scenes)
            CHECK_MESSAGE(stands(stands, run.root(), scene), (id + ": " + scene));
    // These totals result from the game's own upgrades taken together, so they have to be adapted
    // when the content changes them.
    CHECK(Data->whole("player1.tarrow1.drillstrength") == 40);
    CHECK(Data->whole("player1.tarrow1.maxspeed") == 210);
    CHECK(Data->real("player1.tarrow1.speedlosspercarry") == doctest::Approx(1));
}

TEST_CASE("the scenes, slots, limits, resources and properties that upgrades name exist") {
    Run run;
    // Both lists are gathered before anything is checked, as a record may name a slot or limit
    // that only a later record opens. A misspelt name is then missing from them.
    Ids slots, limits{"mining",     "carry",         "multipletarrows", "primaryweapon",
                      "kolvhealth", "between_waves", "hostile",         "wavemeter"};
    for (auto [id, record] : Data->upgrades) {
        if (record->type == "primarygadget") // the abilities of main gadgets open limits
            for (auto step : {"-battle2", "-battle3"}) limits.push_back(id + step);
        slots.insert(slots.end(), record->addslots.begin(), record->addslots.end());
        limits.insert(limits.end(), record->unlockslimits.begin(), record->unlockslimits.end());
    }
    // limits that game modes open
    for (auto limit : {"versus", "versus-iron", "prestige-provocation"}) limits.push_back(limit);
    for (auto [id, record] : Data->assignments)
        limits.insert(limits.end(), record->upgradeLimits.begin(), record->upgradeLimits.end());
    for (auto [id, record] : Data->rewards)
        limits.insert(limits.end(), record->unlockslimits.begin(), record->unlockslimits.end());
    GameWorld->prepareCleanData();
    for (auto [id, record] : Data->upgrades) {
        CAPTURE(id);
        // players can't choose a hidden mode
        if (record->type == "gamemode" && record->more.get("hidden")) continue;
        // translated() gives back the key itself if there is no text for it, so an equal result
        // means that a text is missing.
        for (auto part : {".title", ".desc"})
            CHECK(translated("upgrades." + id + part) != "upgrades." + id + part);
        for (auto& [slot, scene] : record->scenes) {
            CHECK(sceneExists(scene));
            CHECK(holds({"hud", "tarrow", "kolv", "tarrowsuit", "primarygadget", "cellar", "kolvsurface",
                         "kolvbackside", "mineshaft"},
                        slot));
        }
        // A slot that no upgrade adds could never be taken, and the upgrade could never be had.
        for (auto& slot : record->takeslots) CHECK_MESSAGE(holds(slots, slot), slot);
        for (auto& limit : record->limit) CHECK_MESSAGE(holds(limits, limit), limit);
        for (auto& [resource, amount] : record->cost) CHECK(holds({"iron", "water", "sand"}, resource));
        // Only changes that add or multiply need a value to start from; a plain "=" may create the
        // property. The key may be complete or lack the team's prefix.
        for (auto& change : record->propertychanges)
            if (change.cumulative || change.multiplicative)
                CHECK_MESSAGE((Data->has(change.key) || Data->has("team1.", change.key)), change.key);
    }
}

TEST_CASE("a repeatable upgrade changes its price and effect with each purchase, up to its limit") {
    SmallTree run;
    Data->apply("team1.inventory.iron", 1000);
    // The price goes from 10 to 15, and then to 20 because maxcost cuts off the 22.5. The gain in
    // power doubles each time: 5 + 2 = 7, 7 + 4 = 11, 11 + 8 = 19.
    int prices[] = {10, 15, 20}, powers[] = {7, 11, 19};
    for (int i = 0; i < 3; ++i) {
        // The price is read before buying, since the purchase already sets the next one.
        CHECK(price("player1.drill1") == prices[i]);
        GameWorld->buyUpgrade("player1.drill1", "team1", "player1");
        CHECK(Data->whole("player1.drill.power") == powers[i]);
    }
    CHECK(Data->whole("team1.inventory.iron") == 1000 - 45);
    // The first rule, "times=3", is counted down with each purchase, and 0 means that the upgrade
    // is sold out.
    CHECK((*GameWorld->upgrades.find("player1.drill1"))->repeatable[0].value == Value(0));
}

TEST_CASE("an upgrade is offered if its limits are open, and sold if no other one locks it") {
    SmallTree run(1);
    // Being offered only means that the record is in GameWorld->upgrades. isUpgradeAddable() is
    // stricter and also looks at predecessors and locks.
    auto isOffered = [](std::string id) { return GameWorld->upgrades.find(id) != nullptr; };
    CHECK(isOffered("player1.drill2"));                   // the whole chain is offered at once
    CHECK(GameWorld->isUpgradeAddable("player1.drill2")); // a repeatable upgrade doesn't block its successors
    // The chain begins at tarrow1, so its upgrades belong to a player and not to the team.
    CHECK(!isOffered("team1.drill1"));
    // It needs the limit "depth", which drill1 opens when it is added in the next line.
    CHECK(!isOffered("player1.deepdrill"));
    GameWorld->addUpgrade("player1.drill1", "team1");
    CHECK(isOffered("player1.deepdrill"));
    // This one is excluded by the limit "hostile", which is open in this run.
    CHECK(!isOffered("team1.peaceful"));
    CHECK(!isOffered("team1.polished"));
    // The other predecessor, nobodys, needs the limit "never" and so isn't offered. Its name is
    // taken out of the list, and kolv1 alone remains.
    CHECK((*GameWorld->upgrades.find("team1.armour"))->predecessors == Ids{"team1.kolv1"});
    CHECK(GameWorld->isUpgradeAddable("team1.glass"));
    // This does two things at once: it locks glass, which could be had a moment ago, and opens the
    // limit that polished waits for.
    GameWorld->addUpgrade("armour", "team1");
    CHECK(!GameWorld->isUpgradeAddable("team1.glass"));
    CHECK(isOffered("team1.polished"));

    auto& root = *GameWorld->upgrades.find("team1.kolv1");
    Ids before = root->successors;
    // Working out the offers again must not enter the successors a second time. Those that aren't
    // offered, such as peaceful and nobodys, are missing from the list.
    GameWorld->updateAvailableUpgrades("team1");
    CHECK(root->successors == before);
    CHECK(before == Ids{"team1.armour", "team1.glass"});
}

TEST_CASE("each Tarrow wears its own copy of a gadget, but the team gets its other parts only once") {
    SmallTree run(3, 2); // player1 and player3 against player2
    // Counts only direct children made from the blaster's scene, so each place it can be put in is
    // counted by itself.
    auto things = [](auto parent) {
        return std::ranges::count(parent->children(), "things/Thing", &Node::scenePath);
    };
    for (auto id : {"player1.blaster", "player3.blaster"}) GameWorld->addUpgrade(id, "team1");
    GameWorld->addUpgrade("player2.blaster", "team2");
    auto cellar = [](auto team) { return Level->getKolv(team)->template child<Node2D>("Cellar/Gadgets"); };
    for (auto id : {"player1", "player2", "player3"}) CHECK(things(Tarrows->getTarrow(id)) == 1);
    // Two players of team1 have the gadget, but its cellar part stands there once.
    CHECK(things(cellar("team1")) == 1);
    CHECK(things(cellar("team2")) == 1);
    // Both teams share the map, so it holds one part for each team and not one for each of the
    // three players.
    CHECK(things(Level->map.get()) == 2);
    // The base of 3 is raised by 1 only once, although two copies were added for team1.
    CHECK(Data->whole("team1.blaster.range") == 4);
    CHECK(GameWorld->addedGadgetIds["team1"] == Ids{"player1.blaster", "player3.blaster"});
    // The successor belongs to the team, and a copy worn by any of its players is enough as
    // predecessor.
    CHECK(GameWorld->isUpgradeAddable("team1.blasterspeed"));
    CHECK((*GameWorld->upgrades.find("player1.blaster"))->trId == "blaster"); // the id of its texts

    // The supplement fills the place for the whole team, also for players who are away, but not for the other
    // team.
    Tarrows->getTarrow("player3")->freeNow();
    GameWorld->addUpgrade("player1.blasterlight", "team1");
    CHECK(!holds(GameWorld->availableTechSlots, "player1.blasterplace"));
    CHECK(!holds(GameWorld->availableTechSlots, "player3.blasterplace"));
    CHECK(holds(GameWorld->availableTechSlots, "player2.blasterplace"));
}

TEST_CASE("a player who comes back finds the Tarrow as it was left") {
    // Both cases add the same Tarrow again after drill1 was bought. Only a player whom the level
    // knows as present before gets the drill's effect back.
    for (bool wasThere : {true, false}) {
        SmallTree run;
        GameWorld->addUpgrade("player1.drill1", "team1");
        // The old Tarrow has to be out of the list, so that the one added below counts as a player
        // who arrives.
        Tarrows->clear();
        auto level = run.root()->add(makeScene<LevelStage>("stages/level/LevelStage"));
        Level->stage = level;
        if (wasThere) level->presentPlayerIds = {"player1"};
        GameWorld->addUpgrade("tarrow1", "player1");
        // tarrow1 sets the power to 5 again. For a player who comes back the 2 of drill1 are added
        // anew, which gives 7, while a newcomer stays at 5.
        CHECK(Data->whole("player1.drill.power") == (wasThere ? 7 : 5));
    }
}

TEST_CASE("an upgrade that can't be added is logged and changes nothing") {
    SmallTree run;
    // The cases are an id that doesn't exist, an upgrade of a team that isn't in this run, and a
    // missing owner. The first pair is written out to fix the type for the other two.
    for (auto [id, owner] : {std::pair("nonsense", "team1"), {"team2.glass", "team1"}, {"glass", ""}}) {
        auto before = GameWorld->boughtUpgrades;
        CHECK(GameWorld->addUpgrade(id, owner).empty());
        CHECK(GameWorld->boughtUpgrades == before);
        // takeErrors() also empties the log, so each round must find exactly the one error of its
        // own.
        CHECK(run.takeErrors().size() == 1);
    }
    // Opening a limit that is open already and closing one that isn't open are both logged, which
    // makes two errors.
    GameWorld->setUpgradeLimitAvailable("team1.hostile");
    GameWorld->removeAvailableUpgradeLimit("team1.peace");
    CHECK(run.takeErrors().size() == 2);
}

TEST_CASE("the run's price modifier is applied to each price exactly once") {
    SmallTree run;
    Data->apply("team1.upgrademodifiers.cost.iron", 0.75);
    // The offers were made at the start, before the modifier was set. They are thrown away and
    // built again so that their prices take it in.
    GameWorld->upgrades.clear();
    GameWorld->updateAvailableUpgrades("player1");
    // Applied twice, the modifier would make the price 6 instead of 8.
    CHECK(price("player1.drill1") == 8); // 7.5, rounded
    // This upgrade is priced on another way, when it is added directly and not by the update
    // above: 0.75 is rounded to 1.
    GameWorld->addUpgrade("blasterspeed", "team1");
    CHECK(price("team1.blasterspeed") == 1);
}

TEST_CASE("twenty runs leave as much behind as one") {
    Run run;
    size_t nodes = 0, memory = 0; // after the first runs: growth means that a run leaves something behind
    for (int i = 0; i < 20; ++i) {
        run.start(loadoutFor(2));
        run.steps(3);
        run.leave();
        // The count after the first run is the measure for all later ones. The memory is measured
        // only after the second, so that what is set up once and then kept doesn't count as
        // growth.
        if (i == 0) nodes = run.nodes.size();
        if (i == 1) memory = __sanitizer_get_current_allocated_bytes();
        CHECK(run.nodes.size() == nodes);
        // No node may be left that exists without belonging to the tree.
        CHECK(run.nodes.outside().empty());
    }
    // The 18 runs after the measurement may add less than 20,000 bytes together, so about 1,100
    // lost in each run are enough to fail. The margin is added on the right, as a difference of
    // unsigned numbers would wrap around if the memory had shrunk.
    CHECK(__sanitizer_get_current_allocated_bytes() < memory + 20'000);
}
