// Offers for finds that were brought home: who chooses, when, and what the choice does.
#include "game/Offers.h"
#include "content/drop/DropTarget.h"
#include "content/hud/HudElement.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "game/Owned.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoice.h"
#include "stages/level/GadgetChoicePopup.h"
#include "stages/level/OfferQueue.h"
#include "tests/hunt/Hunt.h"

namespace {
// Level is a global, and in the tests with several machines it belongs to the machine that was
// selected last. So this finds another stage after `hunt[1]` than after `hunt[0]`.
LevelStage& level() { return *as<LevelStage>(Level->stage); }
OfferQueue& queue() { return *level().child<OfferQueue>("OfferQueue"); }

// Searches depth first and takes a parent before its children, so the result is in tree order.
// Tests that use `panels[0]` or `ids[2]` depend on that. The lambda gets itself as an argument
// because it has no name of its own to call.
template <class T> std::vector<T*> all(Node* from) {
    std::vector<T*> found;
    auto look = [&](auto& look, Node* node) -> void {
        if (T* it = as<T>(node)) found.push_back(it);
        for (auto& child : node->children()) look(look, child.get());
    };
    look(look, from);
    return found;
}
GadgetChoicePopup* popup() {
    auto open = all<GadgetChoicePopup>(tree().root());
    // A popup stays in the tree for a while without being in. Dropping those makes null mean that
    // no offer is open to the player.
    std::erase_if(open, [](auto popup) { return !popup->isIn; });
    return open.empty() ? nullptr : open[0];
}
// The ids come in the order of the panels and are empty without an open popup, so check the size
// before using an index.
Ids offered() {
    Ids ids;
    if (auto shown = popup())
        for (auto panel : all<GadgetChoice>(shown)) ids.push_back(panel->gadgetId);
    return ids;
}
// Queues the find directly, without a drop that has to be carried. The find lands in the queue of
// the machine that is selected at the moment.
void find(const char* type, const char* player = "player1") { level().queueChoice(type, "team1", player); }

struct Home : Night {
    Home() {
        start();
        seconds(3);
    }
};
} // namespace

TEST_CASE("an offer halts the game, and the supplement that the player chooses works at once") {
    Home run;
    find("powercore");
    // After 0.3 seconds the popup is up but doesn't accept a choice yet. The press below has to be
    // ignored, and 0.7 seconds later the same key must work.
    run.seconds(0.3);
    REQUIRE(popup());
    CHECK(GameWorld->paused);
    Ids ids = offered();
    REQUIRE(ids.size() == 3);
    // Sand takes the last of the three places, so the two before it are supplements.
    CHECK(ids[2] == SAND_OFFER);
    run.tap("ui_accept"); // too early: this press was meant for the mine
    run.seconds(0.7);
    REQUIRE(popup());
    // One step to the right leads from the first panel to the second, which is why `ids[1]` is
    // expected below. The ids were read earlier because `offered()` is empty once the popup has
    // closed.
    run.tap("ui_right");
    run.steps(3);
    run.tap("ui_accept");
    run.seconds(0.5);
    CHECK_FALSE(popup());
    CHECK_FALSE(GameWorld->paused);
    CHECK(holds(GameWorld->boughtUpgrades, ids[1]));
    CHECK(GameWorld->upgrades.find(ids[1]));
    CHECK(GameWorld->runStats["team1.powercores_chosen"] == 1);
}

TEST_CASE("a power core that is brought home counts once, and offers its supplements") {
    Home run;
    DropTarget* intake = Level->getKolv("team1")->getDropTarget("powercore");
    // The drop appears right at the spot where the intake takes things in, so no Tarrow has to
    // bring it.
    Level->drops->networkSpawn({.type = "powercore", .position = intake->dropTarget()});
    run.seconds(2);
    REQUIRE(popup());
    run.tap("ui_accept");
    run.seconds(4);
    CHECK_FALSE(popup());
    // The find itself adds one to the inventory, and the choice that followed must neither add
    // another nor use it up.
    CHECK(Data->getInventory("powercore", "team1") == 1);
}

TEST_CASE("choosing sand instead of an offer gives two pieces, however often the key is pressed") {
    Home run;
    find("powercore");
    run.seconds(1);
    // Two steps to the right reach the third panel, the sand. The frames in between let the focus
    // move before the next tap.
    for (int i = 0; i < 2; ++i) run.tap("ui_right"), run.steps(2);
    size_t before = Level->drops->getAllDrops().size();
    // Five presses in five successive frames: the later ones come while the popup is already
    // closing and must not give more sand or count as another choice.
    for (int i = 0; i < 5; ++i) run.tap("ui_accept"), run.steps(1);
    CHECK(Level->drops->getAllDrops().size() == before + SAND_OFFER_PIECES);
    CHECK(GameWorld->runStats["team1.powercores_shredded"] == 1);
}

TEST_CASE("an offer that opens just as the run is won closes again, and the game goes on") {
    Home run;
    find("gadget");
    while (all<GadgetChoicePopup>(&level()).empty()) run.steps(1);
    GameWorld->won = true;
    level().stopTarrowInput();
    run.seconds(1);
    CHECK_FALSE(popup());
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("finds are offered one after the other, and no more once the run is won") {
    Home run;
    for (int i = 0; i < 3; ++i) find("powercore");
    for (int i = 0; i < 2; ++i) {
        // Long enough for the next popup to open and to get past the time in which it ignores
        // presses.
        run.seconds(1.1);
        REQUIRE(popup());
        run.tap("ui_accept");
        run.steps(2);
        CHECK_FALSE(popup());
        // The next find must leave a gap: 0.4 seconds after a choice nothing is open yet, although
        // more finds are waiting.
        run.seconds(0.4);
        CHECK_FALSE(popup());
    }
    // Three finds were queued and two were chosen, so one is left for player1. It must stay
    // unopened after the win.
    CHECK(queue().serialize().get("finds").dict().get("player1").list().size() == 1);
    GameWorld->won = true;
    run.seconds(1);
    CHECK_FALSE(popup());
    GameWorld->won = false;
}

TEST_CASE("rerolls of an offer are free first, then cost water, and need something else to offer") {
    struct {
        const char* what;
        int freeOnes;
        bool isPaid;
        int water, choices;
        // `isShown` tells whether the button is visible, `isDealt` whether pressing it brings
        // other supplements. They differ without water: the button is there, but a press changes
        // nothing.
        bool isShown, isDealt;
    } cases[] = {{"none", 0, false, 5, 2, false, false},     {"a free one", 1, false, 0, 2, true, true},
                 {"for water", 0, true, 1, 2, true, true},   {"without water", 0, true, 0, 2, true, false},
                 {"used up", -1, false, 5, 2, false, false}, {"nothing else", 1, false, 0, 7, false, false}};
    for (auto& test : cases) {
        CAPTURE(test.what);
        Home run;
        Data->apply("team1.gadgetselection.freererolls", test.freeOnes);
        Data->apply("team1.gadgetselection.paidreroll", test.isPaid);
        // The number of choices counts the supplements only; sand comes on top. With 2 the offer
        // has three panels, and with 7 nothing is left to swap in, so that even a free reroll
        // isn't shown.
        Data->apply("team1.artifacts.supplementChoicesPerArtifact", test.choices);
        Data->apply("team1.inventory.water", test.water);
        find("powercore");
        run.seconds(1.1);
        REQUIRE(popup());
        auto button = popup()->descendant<Button>("RerollButton");
        CHECK(button->isVisible() == test.isShown);
        Ids before = offered();
        // Both presses come in the same frame, before the first can have shown its result. Only
        // one of them may count, as the statistic below confirms.
        for (int twice = 0; twice < 2; ++twice) button->press();
        run.steps(2);
        Ids after = offered();
        CHECK((after != before) == test.isDealt);
        // Water is spent only if a new offer was dealt and no free reroll was there. As a number
        // the bool is 0 or 1: "for water" goes from 1 to 0, while "a free one" stays at 0.
        bool wasPaid = test.isDealt && test.freeOnes <= 0;
        CHECK(Data->getInventory("water", "team1") == test.water - wasPaid);
        if (!test.isDealt) continue;
        // Only the first two places are compared, because the third holds the sand before and
        // after a reroll.
        for (int i = 0; i < 2; ++i) CHECK_FALSE(holds(before, after[size_t(i)]));
        CHECK(GameWorld->runStats["team1.powercores_rerolled"] == 1);
    }
}

TEST_CASE("a relic's corruptions, always the same six, can't be rerolled, also after an offer that could") {
    Night run;
    run.start(2, 2);
    run.seconds(3);
    Data->apply("team1.gadgetselection.paidreroll", true);
    // Enough water for a reroll in both rounds, so a hidden button can't be due to a lack of it.
    Data->apply("team1.inventory.water", 3);
    // The power core comes first, so that the relic's popup follows one that did show the button.
    // A state left over from it would be noticed here.
    for (bool isRelic : {false, true}) {
        find(isRelic ? "relic" : "powercore");
        run.seconds(1.5);
        REQUIRE(popup());
        CHECK(popup()->descendant<Button>("RerollButton")->isVisible() != isRelic);
        run.tap("ui_accept");
        run.seconds(1);
    }
}

TEST_CASE("each corruption that a relic brings strengthens only the other team's monsters") {
    const struct {
        const char *id, *property;
        double value;
    } CORRUPTIONS[] = {{"bigwave", "onetimewavestrengthmultiplier", 2},
                       {"fastmonsters", "move_speed", 1.85},
                       {"fastprojectiles", "projectilespeed", 1.8},
                       {"monsterhealth", "health", 1.8},
                       {"monsterdamage", "damage", 1.4},
                       {"stunresistance", "minstunlevel", 0.1}};
    Night run;
    run.start(2, 2);
    run.seconds(3);
    Data->apply("team2.monstermodifiers.onetimewavestrengthmultiplier", 1.0);
    for (auto& corruption : CORRUPTIONS) {
        CAPTURE(corruption.id);
        find("relic");
        run.seconds(1.4);
        REQUIRE(offered().size() == 6);
        // Sends the choice as the remote call, with the id in it, so the test needn't know on
        // which panel the corruption stands.
        Call(&queue(), "addGadgetUpgrade", {"player1", corruption.id}).toHost();
        auto of = [&](std::string team) {
            return Data->ofOr(team + ".monstermodifiers." + corruption.property, 1.0).real();
        };
        CHECK(of("team2") == doctest::Approx(corruption.value));
        // The own team's modifier reads as 1 if it has no value, and it must not have risen above
        // that.
        CHECK(of("team1") <= 1);
        run.steps(2);
    }
}

// ---- with several machines ----

namespace {
struct Finders : Hunt {
    // Machine 0 is the host and 1 and 2 are clients. Delay and loss keep choices on their way for
    // a while, so that two players can act before they hear of each other.
    Finders() : Hunt(2) { road->weather = {.delay = 0.1, .loss = 0.05}; }
    // The comma matters: indexing selects the machine first, and only then is Tarrows read, which
    // now belongs to that machine.
    std::string player(size_t i) { return (*this)[i], Tarrows->first()->playerId; }
    // The queue is filled on the host, whichever player the find is for. Afterwards the host is
    // still selected, so callers must index again before they look at a client.
    void bringHome(const std::string& type, const std::string& player) {
        (*this)[0];
        find(type.c_str(), player.c_str());
    }
    void tap(size_t i, const char* key) {
        (*this)[i].tap(key);
        steps(3);
    }
};
} // namespace

TEST_CASE("when two players want the last slot, one gets it and the other chooses again") {
    Finders hunt;
    for (size_t i : {1, 2}) hunt.bringHome("powercore", hunt.player(i));
    hunt.seconds(2);
    for (size_t i : {1, 2}) {
        hunt[i];
        REQUIRE(offered().size() == 3);
        // With several players an offer is open on one screen only and must not stop the others.
        CHECK_FALSE(GameWorld->paused);
    }
    // The taps alternate and are only a few frames apart, so both players choose before the host's
    // answer can reach them.
    for (int press = 0; press < 3; ++press)
        for (size_t i : {1, 2}) hunt.tap(i, "ui_accept");
    hunt.seconds(2);
    // Whoever still has a popup came too late. The other one is `3 - late`: 2 for 1, and 1 for 2.
    size_t late = (hunt[1], popup()) ? 1 : 2;
    CHECK((hunt[3 - late], popup()) == nullptr);
    hunt[late];
    REQUIRE(popup());
    auto panels = all<GadgetChoice>(popup());
    // The slot is taken, so both supplements are locked and the focus has moved to the sand. A
    // plain accept must therefore be enough to finish.
    CHECK(panels[0]->disabled);
    CHECK(panels[1]->disabled);
    CHECK(panels[2]->hasFocus());
    hunt.tap(late, "ui_accept");
    hunt.seconds(1);
    CHECK((hunt[late], popup()) == nullptr);
    hunt[0];
    // The list holds other upgrades, too, so only ids that are known as supplements are counted.
    // Two finds must have given one supplement, and the other find became sand.
    CHECK(std::ranges::count_if(GameWorld->boughtUpgrades,
                                [](auto& id) { return Data->supplements.find(plainOf(id)); }) == 1);
    CHECK(GameWorld->runStats["team1.powercores_shredded"] == 1);
}

TEST_CASE("a player whose slot or water a teammate has just used can choose again") {
    // In the first round both want the same slot, in the second both want to reroll with the
    // team's single water.
    for (bool isReroll : {false, true}) {
        CAPTURE(isReroll);
        Finders hunt;
        hunt[0];
        Data->apply("team1.gadgetselection.paidreroll", isReroll);
        Data->apply("team1.inventory.water", 1);
        if (isReroll) Data->apply("team1.artifacts.supplementChoicesPerArtifact", 1);
        for (size_t i : {1, 2}) hunt.bringHome("powercore", hunt.player(i));
        hunt.seconds(2);
        for (size_t i : {1, 2}) {
            hunt[i];
            REQUIRE(popup());
            isReroll ? popup()->descendant<Button>("RerollButton")->press() : hunt.tap(i, "ui_accept");
            // These taps come while the answer may still be on its way, and must not leave the
            // popup stuck.
            for (int press = 0; press < 2; ++press) hunt.tap(i, "ui_right");
        }
        hunt.seconds(2);
        // Leads to the sand at the end of the row and takes it. For a player whose choice already
        // went through, no popup is left and the taps change nothing.
        for (size_t i : {1, 2})
            for (const char* key : {"ui_right", "ui_right", "ui_accept"}) hunt.tap(i, key);
        hunt.seconds(1);
        for (size_t i : {1, 2}) CHECK((hunt[i], popup()) == nullptr);
        hunt[0];
        // In the slot round one player got the supplement and one took sand, which makes 1. In the
        // reroll round both still had to choose and both took sand, which makes 2.
        CHECK(GameWorld->runStats["team1.powercores_shredded"] == 1 + isReroll);
    }
}

TEST_CASE("a player who is cut off while choosing gets the offer again") {
    Finders hunt;
    std::string player = hunt.player(2);
    hunt.bringHome("powercore", player);
    hunt.seconds(1);
    hunt[2];
    REQUIRE(popup());
    Network->closeSession();
    hunt.seconds(1);
    // Removes the last machine in the list, so the one that was cut off has to be number 2.
    hunt.games.pop_back();
    size_t again = hunt.come();
    hunt.seconds(2);
    // This call also selects the new machine, so that `popup()` below looks at its screen.
    CHECK(hunt.player(again) == player);
    CHECK(popup());
}

TEST_CASE("nobody takes what was not offered, or chooses for others") {
    Finders hunt;
    std::string mate = hunt.player(1), own = hunt.player(2);
    hunt.bringHome("powercore", mate), hunt.bringHome("powercore", own);
    hunt.seconds(1);
    Ids before = (hunt[0], GameWorld->boughtUpgrades);
    Ids matesOffers = (hunt[1], offered());
    // All four calls are sent from machine 2: a valid offer in the mate's name, then a relic, a
    // corruption and a Kolv under the player's own name, none of which was offered.
    for (auto& [player, id] :
         {std::pair(mate, matesOffers.at(0)), {own, "relic"}, {own, "bigwave"}, {own, "team1.kolv3"}}) {
        CAPTURE(id);
        hunt[0];
        // The count is read on the host, which is the one that refuses. It must rise by exactly
        // one for each call, and the bought upgrades must stay as they were.
        auto refused = net().refused;
        hunt[2];
        Call(&queue(), "addGadgetUpgrade", {player, id}).toHost();
        hunt.seconds(0.5);
        hunt[0];
        CHECK(net().refused == refused + 1);
        CHECK(GameWorld->boughtUpgrades == before);
        hunt[0].takeErrors();
    }
}

// ---- a gadget with a scene and a record of its own ----

namespace {
class Part : public Node2D, public Owned {
    NODE(Part, Node2D)
};

// Pairs each place where a gadget can be mounted with the scene put there. The HUD gets a Sign,
// whose class is HudElement, while the other places get a Part.
constexpr std::pair<const char*, const char*> PLACES[] = {{"tarrowsuit", "Part"},  {"cellar", "Part"},
                                                          {"kolvsurface", "Part"}, {"kolvbackside", "Part"},
                                                          {"mineshaft", "Part"},   {"hud", "Sign"}};

// Appends a gadget for each place to the real upgrades. For "cellar" that is `partcellar`, with
// the slot cellar and the scene things/Part.
Files withParts() {
    std::string upgrades = *Files::besideProgram("kolv-tests").game.readText("upgrades.yaml");
    for (auto [place, scene] : PLACES) {
        // The gadget for the HUD takes the cellar's slot. Making a string of "hud" compares the
        // text; two plain char pointers would compare addresses.
        std::string slot = place == std::string("hud") ? "cellar" : place;
        upgrades += formatted("part%s:\n  type: gadget\n  takeslots: [%s]\n  scenes:\n    %s: things/%s\n\n",
                              place, slot, place, scene);
    }
    return projectWith("parts", {MEETING,
                                 {"upgrades.yaml", upgrades},
                                 {"things/Part.yaml", "class: Part\n"},
                                 {"things/Sign.yaml", "class: HudElement\n"}});
}
} // namespace
REGISTER(Part, c) {}

TEST_CASE("gadgets have the same path, team and player on all machines, wherever they are mounted") {
    Hunt hunt(1, withParts());
    std::string player = (hunt[1], Tarrows->first()->playerId);
    hunt[0];
    Ids offers = getAvailableArtifactIds("gadget", "team1", player);
    std::erase_if(offers, [](auto& id) { return !plainOf(id).starts_with("part"); });
    CHECK(offers.size() == std::size(PLACES));
    for (auto& id : offers) GameWorld->serverAddUpgrade(id, "team1");
    hunt.seconds(1);
    // This machine comes when the gadgets are already mounted, so it has to build them from what
    // the host tells it, not from the moment of adding.
    hunt.come();
    hunt.seconds(1);
    auto standing = [&](size_t i) {
        hunt[i];
        Ids parts;
        for (auto part : all<Part>(tree().root()))
            parts.push_back(part->treePath() + " " + part->teamId + part->playerId);
        // Sorting leaves the order in the tree out of the comparison; only paths, teams and
        // players count.
        std::ranges::sort(parts);
        CHECK(std::ranges::count(all<HudElement>(tree().root()), "things/Sign", &Node::scenePath) == 1);
        return joined(parts, "\n");
    };
    std::string host = standing(0);
    // Six places without the HUD leave five parts, and five joined lines have four line breaks
    // between them.
    CHECK(std::ranges::count(host, '\n') == 4);
    CHECK(host.find("team1" + player) != host.npos);
    for (size_t i : {1, 2}) CHECK(standing(i) == host);
}
