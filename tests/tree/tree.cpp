// A player sits at the station, looks through the upgrades and buys some.
#include "content/achievements/AchievementNotice.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/InPlay.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTexts.h"
#include "content/techtree/TechTree.h"
#include "content/techtree/TechTreePopup.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/level/LevelStage.h"
#include "systems/achievements/Achievements.h"
#include "systems/network/Lobby.h"
#include "tests/Game.h"
#include "tests/Price.h"
#include "tests/level/Night.h"
#include <set>

namespace {
// Starts a whole level with one player in a small mine and leaves the upgrade tree open. Unlocked
// elements, Tarrow and Kolv must be known before the level is prepared, so they are constructor
// arguments. A test that closes the tree calls open() to get a new one.
struct Visit : Game {
    explicit Visit(const Ids& unlocked = {}, const std::string& tarrow = "tarrow1",
                   const std::string& kolv = "kolv1") {
        makeServices(*this);
        GameWorld->init();
        for (auto& id : unlocked) GameWorld->unlockElement(id);
        Lobby->simpleAdd(-1);
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        data->loadout->tarrows[0]->tarrowId = tarrow;
        data->loadout->kolvs[0]->kolvId = kolv;
        // The fixed seed keeps the run the same each time, so that a failure can be repeated.
        Level->levelSeed = 5;
        GameWorld->prepareLevelStart(*data);
        data->tileData = std::make_shared<MapData>();
        // The map has 5 columns and 14 rows. The cells at x = -2 and 2 and at y = -1 and 12 are
        // indestructible border, which leaves a soft shaft of 3 by 12 cells.
        for (int y = -1; y < 13; ++y)
            for (int x = -2; x <= 2; ++x) {
                bool edge = y < 0 || y > 11 || std::abs(x) == 2;
                data->tileData->setBiomev({x, y}, 0);
                data->tileData->setHardnessv({x, y}, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                data->tileData->setResourcev({x, y}, edge ? TILE_BORDER : TILE_DIRT_START);
            }
        data->biomes = {"grey"};
        StageManager->startStage("stages/level/level", data);
        // The wait ends after 60 steps at the latest, so a level that never starts can't hang the
        // test.
        for (int patience = 60; patience > 0 && !StageManager->isInLevel(); --patience) steps(1);
        seconds(3);
        open();
    }
    // Resets the iron to 12 and looks up popup and tree anew, as those of an earlier opening may
    // be gone. Amounts that a test needs must therefore be set after this call.
    void open() {
        Data->apply("team1.inventory.iron", 12);
        as<LevelStage>(StageManager->currentStage)->startUpgradesInput(Tarrows->first());
        steps(3);
        popup = root()->descendant<TechTreePopup>("TechTreePopup");
        REQUIRE(popup);
        techTree = popup->descendant<TechTree>("TechTree");
    }
    // The pointer is good as long as the tree isn't rebuilt or closed. FAIL ends the test, so
    // callers never get the null below it.
    TechPanel* panel(const std::string& id) {
        for (auto& track : techTree->child("Tracks")->children())
            if (auto& panels = as<TechTrack>(track.get())->techPanels; panels.contains(id)) return panels[id];
        FAIL("no panel for " << id);
        return nullptr;
    }
    void go(const char* where) { tap(where), steps(3); }
    std::string text(const char* label) { return popup->descendant<Label>(label)->shownText(); }
    // The popup is freed some time after it is closed, and the weak pointer then becomes empty.
    // techTree is a plain pointer into the popup and must not be used after that until open() has
    // run again.
    Weak<TechTreePopup> popup;
    TechTree* techTree = nullptr;
};
} // namespace

TEST_CASE("keys lead through the tree and buy, but not with the press that opened it") {
    Visit visit;
    REQUIRE(visit.techTree->focussedTechPanel);
    auto drill = visit.panel("player1.drill1"), next = visit.panel("player1.drill2");
    // The rest is one iron less than the second upgrade costs, so the first purchase succeeds and
    // the second is refused for want of a single iron.
    int cost = price("player1.drill1"), left = price("player1.drill2") - 1;
    Data->apply("team1.inventory.iron", cost + left);
    CHECK(drill->state == TechPanel::AVAILABLE);
    CHECK(next->state == TechPanel::UNAVAILABLE);
    drill->grabFocus();
    // This press comes a few steps after the opening, when it could still belong to the key that
    // opened the tree. It must not buy, although the panel has the focus and the iron suffices.
    visit.tap("ui_select");
    visit.steps(3);
    CHECK(drill->state == TechPanel::AVAILABLE);

    // After half a second the same key on the same panel counts as a purchase.
    visit.seconds(0.5);
    CHECK(visit.text("LabelIronCost") == std::to_string(cost));
    visit.tap("ui_select");
    visit.steps(3);
    CHECK(drill->state == TechPanel::BOUGHT);
    CHECK(next->state == TechPanel::AVAILABLE);
    CHECK(visit.text("LabelIron") == std::to_string(left));

    visit.go("ui_right");
    CHECK(visit.techTree->focussedTechPanel == next);
    visit.tap("ui_select"); // too expensive
    visit.seconds(1);
    CHECK(next->state == TechPanel::AVAILABLE);
    CHECK(visit.text("LabelIron") == std::to_string(left));
    visit.go("ui_left");
    CHECK(visit.techTree->focussedTechPanel == drill);

    // This copy is tested after closing: it becomes empty when the popup is freed, so the check
    // proves that the popup is gone and not just hidden.
    Weak<TechTreePopup> popup = visit.popup;
    visit.tap("ui_cancel");
    visit.seconds(1);
    CHECK_FALSE(popup);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("up and down never lead to another tier of the same row") {
    Visit visit;
    visit.steps(3);
    for (auto& child : visit.techTree->child("Tracks")->children()) {
        auto track = as<TechTrack>(child.get());
        // Tiers of one row are reached by left and right. Up and down may lead to another row, or
        // stay within the same tier.
        for (auto& [id, panel] : track->techPanels)
            for (auto& next : {panel->focusUp, panel->focusDown}) {
                auto other = as<TechPanel>(next.get());
                CAPTURE(id);
                // A panel without a neighbour above or below fails here, so every panel needs both
                // links, if only to itself or within its tier.
                REQUIRE(other);
                // The inner brackets are needed because doctest can't take apart an expression
                // with || in it.
                CHECK((other->track != track || track->tierOf(other->techId) == track->tierOf(id)));
            }
    }
}

TEST_CASE("a player who reads the upgrades is told of a wave, and sees medals only afterwards") {
    Visit visit;
    auto medal = visit.root()
                     ->add(makeScene<AchievementNotice>("content/achievements/AchievementNotice"))
                     ->child<Control>("Medal");
    auto alarm = visit.popup->descendant<Control>("Alarm");
    // The achievement is won while the tree is open, so its medal has to wait. The wave's alarm
    // belongs to the popup and shows at once.
    Achievements->triggerIfOpen("MINE_ALL");
    visit.seconds(1);
    CHECK(!alarm->isVisible());
    CHECK(!medal->isVisible());
    Data->apply("team1.monsters.wavepresent", true);
    visit.steps(2);
    CHECK(alarm->isVisible());
    visit.tap("ui_cancel");
    visit.seconds(1.5);
    CHECK(medal->isVisible());
}

// Each round buys another upgrade of those that exclude each other.
TEST_CASE("the tree shows every upgrade that the run allows, and says what it will bring") {
    // The list outlives the visits. Of three upgrades A, B and C that exclude each other, the
    // first round buys A, which locks the others; the second passes over A and buys B, and the
    // third buys C.
    Ids chosen;
    for (int round = 0; round < 3; ++round) {
        Visit visit({"shield-battle2", "shield-battle3"});
        for (auto resource : {"iron", "water", "sand"})
            Data->apply("team1.inventory." + std::string(resource), 900);
        size_t shown = 0;
        // Tiers are walked from the first to the last, so a purchase in one tier can make the next
        // available before the loop gets there.
        for (auto& columns : visit.techTree->trackIds)
            for (size_t tier = 0; tier < columns.size(); ++tier)
                for (auto& id : columns[tier]) {
                    ++shown;
                    auto panel = visit.panel(id);
                    // A title that still contains "upgrades." is a key for which no translation
                    // was found.
                    CHECK_MESSAGE(panel->title().find("upgrades.") == std::string::npos, id);
                    bool hasRivals = !(*GameWorld->upgrades.find(id))->locks.empty();
                    // What can't be bought now, or was bought in an earlier round, is left out
                    // from here on. It has already been counted, and its title checked.
                    if (panel->state != TechPanel::AVAILABLE || (hasRivals && holds(chosen, id))) continue;
                    if (hasRivals) chosen.push_back(id);
                    TechTexts texts(panel->track->techs, "team1", "player1");
                    for (auto& row : texts.rowsOf(id))
                        CHECK_MESSAGE(
                            (row.after != "-1" && row.text.find("properties.") == std::string::npos),
                            id << ": " << row.text);
                    // The changes are copied and the promised values worked out before the
                    // purchase, since buying alters the very values they start from. Each promise
                    // has the same index as its change.
                    auto changes = (*GameWorld->upgrades.find(id))->propertychanges;
                    std::vector<Value> promised;
                    for (auto& change : changes)
                        promised.push_back(texts.getPropertyValue(change.key, id).after);
                    panel->grabFocus();
                    visit.techTree->buyCurrentUpgrade();
                    // The promise is compared with the game's data right after the purchase,
                    // before a step could change it. Changes that repair are left out of the
                    // comparison.
                    for (size_t i = 0; i < changes.size(); ++i)
                        if (!changes[i].doesRepair)
                            CHECK_MESSAGE(Data->of(changes[i].key) == promised[i],
                                          id << " " << changes[i].key);
                }
        // Upgrades that the tree leaves out, or shows twice, make this count differ from the
        // number in the world.
        CHECK(shown == GameWorld->upgrades.size());
    }
    // Makes sure that the rounds did meet upgrades with rivals; otherwise the test could pass
    // without having tried one.
    CHECK(chosen.size() >= 5);
}

TEST_CASE("each upgrade's description contains its figures, for every Tarrow") {
    for (auto tarrow : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        Visit visit({}, tarrow);
        for (auto [id, upgrade] : GameWorld->upgrades) {
            // inPlay() puts figures in the place of names in braces. A brace that is left means a
            // figure that couldn't be found for this Tarrow. An upgrade without a panel fails as
            // well, in panel().
            std::string text = inPlay(visit.panel(id)->explanationBb(), *upgrade);
            CHECK_MESSAGE(text.find('{') == text.npos, id << ": " << text);
        }
    }
}

TEST_CASE("all columns can be seen at the start of a run, for each Tarrow on each Kolv") {
    for (std::string tarrow : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
        for (std::string kolv : {"kolv1", "kolv2", "kolv3", "kolv4", "kolv5"}) {
            Visit visit({}, tarrow, kolv);
            auto window = as<ScrollBox>(visit.techTree->parent());
            // Nothing is left to scroll sideways when the furthest position is 0, which means that
            // the columns fit the window's width.
            CHECK_MESSAGE(window->furthest().x <= 0, tarrow << " on " << kolv);
        }
}

TEST_CASE("the rows of an upgrade show its values before and after the purchase") {
    Visit visit;
    // Writes a row as "text: before > after" if the upgrade is still to be bought, and without the
    // arrow if not. An empty value leaves its space, hence the two spaces in some of the texts
    // below.
    auto rows = [&](const std::string& id) {
        std::string all;
        for (auto& row : TechTexts(visit.panel(id)->track->techs, "team1", "player1").rowsOf(id))
            all += row.text + ": " + row.before + (row.isNew ? " > " : " ") + row.after + "\n";
        return all;
    };
    double power = Data->real("player1.tarrow1.drillstrength");
    auto number = [](double n) { return std::to_string(int(n)); };
    // The first drill isn't bought yet, but the second one's row already counts it: it leads from
    // 3 more than now to 8 more.
    CHECK(rows("player1.drill2").find("Drill power: " + number(power + 3) + " > " + number(power + 8)) !=
          std::string::npos);
    // power was read before this purchase, so 3 more is now the present value, and the row has no
    // second one.
    GameWorld->serverAddUpgrade("player1.drill1", "team1");
    CHECK(rows("player1.drill1").find("Drill power:  " + number(power + 3)) != std::string::npos);
    CHECK(rows("team1.kolvsandrepair") == "Health restored:  > 250\n");
}

TEST_CASE("rows show ore as pictures, like the texts beside them") {
    Visit visit;
    // The tree is closed while the converter is added and then opened again, so that it is built
    // with the converter's upgrades in it.
    visit.tap("ui_cancel"), visit.seconds(1);
    GameWorld->serverAddUpgrade("converter", "team1");
    visit.open();
    visit.panel("team1.converterrates")->grabFocus();
    visit.steps(2);
    int pictures = 0;
    // Cells of other kinds are passed over. The sum counts texts that contain a picture, not
    // pictures: a cell with two of them adds 1.
    for (auto& cell : visit.popup->descendant("BonusSection")->children())
        if (auto text = as<RichText>(cell.get())) {
            CHECK(text->shownText().find("[iron]") == std::string::npos);
            pictures += text->shownText().find("icon_iron") != std::string::npos;
        }
    CHECK(pictures == 2);
}

TEST_CASE("buying an upgrade locks those that exclude it, and the tree warns before") {
    Visit visit;
    // The two records are made to exclude each other while the popup is closed, and the tree
    // opened afterwards is built from them. Each names the other, so either purchase would lock
    // its rival.
    visit.popup->moveOut();
    visit.seconds(1);
    const std::string drill = "player1.drill1", jet = "player1.jetpackspeed1";
    (*GameWorld->upgrades.find(drill))->locks = {jet};
    (*GameWorld->upgrades.find(jet))->locks = {drill};
    visit.open();
    visit.seconds(0.5);
    auto chosen = visit.panel(drill), other = visit.panel(jet);
    auto warns = [](TechPanel* panel) { return panel->child<Control>("lockIcon")->isVisible(); };
    // The warning appears on the rival of the focused upgrade, not on that upgrade itself.
    chosen->grabFocus();
    CHECK(warns(other));
    CHECK_FALSE(warns(chosen));
    visit.popup->buyUpgrade();
    visit.steps(3);
    CHECK(other->isLocked());
    // The rival is locked now, so there is nothing left to warn of when the focus moves on.
    visit.go("ui_down");
    CHECK_FALSE(warns(other));

    visit.techTree->focus();
    visit.seconds(1);
    // The address of the first line serves as its identity: a rebuild would put new nodes in place
    // of the old ones.
    Node* line = other->track->child("Lines")->children()[0].get();
    visit.seconds(1); // a tree in which nothing changes doesn't rebuild its lines
    CHECK(other->track->child("Lines")->children()[0].get() == line);
}

TEST_CASE("a second click on an upgrade buys it, and the tree may be built anew") {
    Visit visit;
    (*GameWorld->upgrades.find("player1.drill1"))->more.set("rebuildtechtree", true);
    auto click = [&](const std::string& id) {
        InputEvent event{.kind = InputEvent::Kind::MouseButton, .pressed = true, .button = MOUSE_LEFT};
        visit.panel(id)->received(event);
        visit.steps(2);
    };
    // The focus alone doesn't make the next click a purchase: the first click still just chooses
    // the panel, and the second buys it.
    visit.panel("player1.drill1")->grabFocus();
    click("player1.drill1");
    CHECK(visit.panel("player1.drill1")->state == TechPanel::AVAILABLE);
    click("player1.drill1");
    CHECK(visit.panel("player1.drill1")->state == TechPanel::BOUGHT);
    // The rebuilt tree has its focus on the root of the player's branch, and the keys lead on from
    // there.
    CHECK(visit.techTree->focussedTechPanel == visit.panel("player1.tarrow1"));
    visit.steps(5);
    visit.go("ui_right");
    CHECK(visit.techTree->focussedTechPanel->track == visit.panel("player1.drill1")->track);
    CHECK(visit.techTree->focussedTechPanel != visit.panel("player1.tarrow1"));
}

TEST_CASE("keys alone, a gamepad alone and the pointer alone reach every upgrade") {
    Visit visit;
    visit.seconds(0.5);
    std::vector<TechPanel*> all;
    std::set<TechPanel*> reached;
    for (auto& columns : visit.techTree->trackIds)
        for (auto& column : columns)
            for (auto& id : column) all.push_back(visit.panel(id));
    auto note = [&] { reached.insert(visit.techTree->focussedTechPanel); };
    for (int device : {0, 1}) {
        CAPTURE(device);
        reached.clear();
        // Searches the tree like a maze, starting from the first panel. A panel is put on the list
        // when a key first leads to it, so the search ends once nothing new turns up. A key that
        // leads nowhere reports the panel it started from.
        std::vector<TechPanel*> open{all[0]};
        while (!open.empty()) {
            TechPanel* from = open.back();
            open.pop_back();
            for (auto way : {"ui_left", "ui_up", "ui_right", "ui_down"}) {
                // The key before may have moved the focus away, so each direction starts from the
                // same panel again.
                from->grabFocus();
                visit.tap(way, device);
                visit.steps(2);
                TechPanel* to = visit.techTree->focussedTechPanel;
                if (reached.insert(to).second) open.push_back(to);
            }
        }
        CHECK(reached.size() == all.size());
    }
    reached.clear();
    Rect window = as<Control>(visit.techTree->parent())->shownArea();
    auto& devices = visit.room<Input>();
    for (int round = 0; round < 60 && reached.size() < all.size(); ++round) {
        for (TechPanel* panel : all) {
            // The pointer can reach just what the window shows, so panels whose centre is out of
            // sight wait for a later round, after the wheel has scrolled.
            if (reached.contains(panel) || !window.contains(panel->shownArea().centre())) continue;
            devices.movePointer(panel->shownArea().centre());
            visit.steps(15);
            note();
        }
        // The wheel scrolls down and up where there is no panel.
        devices.movePointer(window.end() - Vec2(60, 20));
        visit.steps(2);
        // A notch of the wheel is a press and a release. The first 30 rounds scroll down and the
        // others up, so panels above the starting view get their turn too.
        for (bool pressed : {true, false})
            devices.push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = pressed,
                          .button = round < 30 ? WHEEL_DOWN : WHEEL_UP,
                          .position = devices.pointer()});
        visit.steps(2);
    }
    CHECK(reached.size() == all.size());
}

TEST_CASE("a root of the tree tells the present values of its branch") {
    Visit visit;
    Techs techs;
    // All entries must exist before the second loop fills in the children. In a single loop, an
    // upgrade whose predecessor comes later would be missing from that predecessor's list.
    for (auto [id, record] : GameWorld->upgrades) techs[id].id = id;
    for (auto [id, record] : GameWorld->upgrades)
        for (auto& before : record->predecessors)
            if (techs.contains(before)) techs[before].children.push_back(id);
    TechTexts texts(techs, "team1", "player1");
    for (std::string root : {"player1.tarrow1", "team1.laser", "team1.shield"}) {
        CAPTURE(root);
        REQUIRE(techs.contains(root));
        CHECK(!texts.rowsOf(root).empty());
    }
}

TEST_CASE("upgrades tell what they do under the rules of this run") {
    auto about = [](const std::string& plain) {
        auto upgrade = GameWorld->upgrades.find("team1." + plain);
        REQUIRE(upgrade);
        return inPlay(translated("upgrades." + plain + ".desc"), **upgrade);
    };
    Night night;
    // The gadget is chosen before the level starts, since about() requires the repellent's upgrade
    // to be in the run.
    night.spoil = [](LevelStartData& data) { data.loadout->kolvs[0]->primaryGadgetId = "repellent"; };
    night.start();
    night.seconds(4);
    // Each value stays applied in the rounds after it. The text is therefore read anew before each
    // change, so that a difference can come from that change alone.
    for (auto [rule, value, upgrade] : {std::tuple("monstermodifiers.damagetaken", 0.7, "laserstrength1"),
                                        {"monstermodifiers.health", 3.0, "laserstrength1"},
                                        {"monsters.waveinterval", 64.0, "repellentdelay1"}}) {
        CAPTURE(std::string(rule));
        std::string before = about(upgrade);
        Data->apply(std::string("team1.") + rule, value);
        night.steps(1);
        CHECK(about(upgrade) != before);
    }
}

TEST_CASE("in a tree taller than its view, upgrades stay under the pointer, and the wheel scrolls to the "
          "last ones") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(3);
    // These gadgets add so many upgrades that the tree outgrows its view. The check of furthest()
    // below makes sure of that, as there would be nothing to scroll otherwise.
    for (auto id : {"lift", "autocannon", "condenser", "converter", "stunlaser", "spire"})
        GameWorld->addUpgrade(id, "team1");
    stage->startUpgradesInput(Tarrows->first());
    night.seconds(1);
    auto tree = night.root()->descendant<TechTree>("TechTree");
    auto window = as<ScrollBox>(tree->parent());
    REQUIRE(window->furthest().y > 0);
    for (auto& track : tree->child("Tracks")->children())
        for (auto& [id, panel] : as<TechTrack>(track.get())->techPanels) {
            // Each panel is tried from the top of the tree, because the focus on the one before
            // may have scrolled it.
            window->setScroll({});
            night.steps(2);
            Vec2 place = panel->shownArea().centre();
            if (!window->shownArea().contains(place)) continue;
            input().movePointer(place);
            night.seconds(0.3);
            // If the tree had scrolled when the panel got the focus, another one would now lie
            // under the pointer and this small move would focus it.
            input().movePointer(place + Vec2(1, 0)); // a hand is never quite still
            night.steps(2);
            CHECK_MESSAGE(panel->hasFocus(), id);
        }
    // The 24 events are 12 notches: even numbers press the wheel, odd ones release it.
    for (int notch = 0; notch < 24; ++notch) {
        bool pressed = notch % 2 == 0;
        input().push({.kind = InputEvent::Kind::MouseButton,
                      .pressed = pressed,
                      .button = WHEEL_DOWN,
                      .position = input().pointer()});
        night.seconds(0.05);
    }
    night.seconds(0.5);
    CHECK(window->scroll().y == window->furthest().y);
}
