// Saved runs that somebody continues.
#include "content/caves/Cave.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/drop/seed/Seed.h"
#include "content/gadgets/autocannon/AutoCannon.h"
#include "content/gadgets/blastMining/Mine.h"
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/furnace/FurnaceStation.h"
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/gadgets/onewayteleporter/TeleporterEye.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "content/pause/PauseMenu.h"
#include "content/shared/PathProbe.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/SharedUse.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "gui/savefallback/SaveFallbackPopup.h"
#include "stages/level/LevelStage.h"
#include "stages/loadout/LoadoutChoice.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/Session.h"
#include "tests/level/Night.h"
#include "tests/map/Open.h"
#include "tests/saves/Saved.h"
#include "tests/title/Player.h"

namespace {
// Plays the game through its input. The usual order is begin(), some work, leave() and then
// goOn(), either in the same program or in a second Miner on the same folder, which has just the
// files to go by.
struct Miner : Player {
    using Player::Player;
    explicit Miner(const TemporaryFolder& folder) : Player(folder) { toTitle(); }
    void begin() {
        tapAll({"ui_accept", "ui_accept"});
        REQUIRE(reachLevel());
        seconds(4);
    }
    Tarrow* tarrow() { return Tarrows->first(); }
    // Opens a way down a shaft and to the right, through plain rock, and removes the drops.
    void openGallery(int depth) {
        // With a depth of 12 this opens column 0 from row 0 to 11, and then row 11 from column 0
        // to 7.
        openCells({0, 0}, {1, depth}, [this] { steps(2); });
        openCells({0, depth - 1}, {8, 1}, [this] { steps(2); });
        // Turns the surroundings into plain rock but spares the way itself: beside the shaft every
        // row except depth - 1, and in column 0 just the cell below its end. Ore or caves there
        // would otherwise disturb what the tests count.
        for (int y = 0; y <= depth; ++y)
            for (int x = 0; x <= 8; ++x)
                if (x > 0 ? y != depth - 1 : y == depth) makeRock({x, y});
        // The tests look drops up by type and take the first match, so leftovers from the digging
        // must not remain.
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
        steps(2);
    }
    // Digs a way, cracks a tile, buys something, and takes ore in tow.
    void work() {
        Map* map = Level->map;
        // The damage is far more than a tile should stand, so each hit opens one cell. A cell
        // without a tile is skipped, and the steps give the map time before the next cell is hit.
        for (int y = 0; y < 4; ++y)
            if (Tile* tile = map->getTile({0, y})) tile->hit({0, 1}, 1e6, "team1", "tarrow1"), steps(20);
        // Works on a copy of the visible cells, because a hit may change the map's own list during
        // the loop. With more than 2 health and a hit of 1, the tile stays but is damaged, which
        // is a state the save has to keep.
        for (auto& [cell, resource] : std::unordered_map(map->getVisibleTileCoords()))
            if (Tile* tile = map->getTile(cell); tile && resource >= 0 && tile->health > 2) {
                tile->hit({1, 0}, 1, "team1", "tarrow1");
                break;
            }
        // The iron has to be there before the purchase that it pays for.
        Data->apply("team1.inventory.iron", 30);
        GameWorld->buyUpgrade("player1.drill1", "team1", "player1");
        steps(30);
        tarrow()->teleport(map->getTilePos({0, 2}));
        // Two lumps are made but just the first is attached, so that the save holds both a carried
        // and a loose piece.
        for (int i = 0; i < 2; ++i) {
            auto drop = Level->drops->networkSpawn({.type = "iron", .position = map->getTilePos({0, 2})});
            steps(5);
            if (i == 0) tarrow()->attachCarry(drop);
        }
        seconds(2);
    }
    void leave() { // through the pause menu
        tap("escape");
        seconds(1);
        PauseMenu* menu = nullptr;
        tree().each<PauseMenu>("pauseMenu", [&](auto& open) { menu = &open; });
        REQUIRE(menu);
        // The button has to be pressed twice, with half a second between, before the game goes
        // back to the title.
        for (int press = 0; press < 2; ++press)
            menu->descendant<Button>("ButtonBackToTitle")->press(), seconds(0.5);
        seconds(5);
        REQUIRE(StageManager->isInTitle());
    }
    // Returns whether the run became playable in the given time instead of failing by itself,
    // since tests with damaged saves expect false. It returns at the first step at which this
    // holds, so that countdowns compared afterwards have hardly moved on.
    bool goOn(double within = 2) {
        CHECK(focus() == "ContinueButton");
        tap("ui_accept");
        for (int left = int(within / STEP); left > 0; --left) {
            steps(1);
            auto stage = as<LevelStage>(Level->stage);
            // A level stage alone isn't enough. Input must have started, the switch of stages must
            // be over, and the save must have been worked through, or the checks would see a half
            // restored run.
            if (stage && stage->tarrowInputStarted && !StageManager->isSwitchingStage() &&
                !SaveGame->currentLoadingSavegame)
                return true;
        }
        return false;
    }
};
// Looks the gadget up afresh at each call, because a continued run has new objects. The name may
// end in a star to match any ending, and the result is never null.
template <class T> T* atKolv(std::string_view name) {
    T* found = Level->getKolv("team1")->descendant<T>(name);
    REQUIRE(found);
    return found;
}
// Saves a run of several players on one screen, and returns their places.
std::vector<Vec2> saveFor(int players, const TemporaryFolder& home) {
    // This game has its own files. They are copied to home at the end, so that a later program can
    // continue the run from there.
    Night night;
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    for (int device = 0; device < players; ++device) Lobby->simpleAdd(device);
    night.start();
    night.seconds(3);
    Data->apply("team1.inventory.iron", 30);
    GameWorld->buyUpgrade("player1.drill1", "team1", "player1");
    CHECK(holds(GameWorld->boughtUpgrades, "player1.drill1"));
    SaveGame->saveRollingSavegame(true);
    std::filesystem::copy(night.settings.files.player.root(), home.path,
                          std::filesystem::copy_options::recursive |
                              std::filesystem::copy_options::overwrite_existing);
    std::vector<Vec2> places;
    // The callers use the index as the player's number less one, so places[1] belongs to player2.
    for (Tarrow* tarrow : Tarrows->getAll()) places.push_back(tarrow->position());
    return places;
}
// Changes the save as if the second player had sat at another machine.
void moveSecondAway(const TemporaryFolder& home, MultiplayerMode mode) {
    constexpr const char* FILE = "multiplayer/savegame_0.json";
    Folder own(home.path);
    Dict run = savedRun(own, FILE);
    run.set("MultiplayerMode", mode);
    // player2 stays in the run but is no longer listed as local, so that Tarrow is free for
    // somebody who joins.
    run.set("localPlayers", List{"player1"});
    writeSealed(own, FILE, toJson(run), "");
}
// Moves all Tarrows into the start area.
void setOffTogether(Player& player) {
    Vec2 middle = player.find<Control>("StartRunChoiceGroup")->shownArea().centre();
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->teleport(middle);
    player.seconds(3);
    player.tap("ui_select");
    player.seconds(6);
    REQUIRE(StageManager->isInLevel());
}

// ---- caves ----

constexpr std::pair<const char*, Vec2i> CAVES[] = {{"treecave/IronTreeCave", {3, 1}},
                                                   {"scannercave/ScannerCave", {3, 5}},
                                                   {"dronecave/DroneCave", {8, 4}},
                                                   {"drillicave/VovidededCave", {-5, 5}},
                                                   {"dragoncave/LunarNewYearDragonCave", {12, 5}}};
Cave* cave(std::string_view scene) {
    Cave* found = nullptr;
    tree().each<Cave>("cave", [&](Cave& each) {
        // Comparing just the end of the path lets both "ScannerCave" and "scannercave/ScannerCave"
        // find the same cave.
        if (each.scenePath().ends_with(scene)) found = &each;
    });
    REQUIRE(found);
    return found;
}
// Asks the cave's grabber which type it takes and puts one such drop at its mouth. With aside the
// drop starts at a distance and has to float in.
Carryable* feed(const char* scene, const char* grabber = "ResourceGrabber", Vec2 aside = {}) {
    auto mouth = cave(scene)->child<ResourceGrabber>(grabber);
    return Level->drops->networkSpawn(
        {.type = mouth->dropType, .position = mouth->globalPosition() + aside, .team = "team1"});
}
ptrdiff_t count(std::string_view type) {
    // Entries in the map can be null, so these are skipped before the type is read.
    return std::ranges::count_if(Level->drops->drops,
                                 [&](auto& entry) { return entry.second && entry.second->type == type; });
}
struct Delver : Miner {
    using Miner::Miner;
    void layCaves() { // puts the caves into a hall
        openCells({-6, 0}, {23, 8}, [this] { steps(2); });
        for (auto& [scene, place] : CAVES) {
            auto fresh = makeScene<Cave>("content/caves/" + std::string(scene));
            // The cave works out its cells before the map takes it in, and it is revealed last,
            // once it has its place.
            fresh->updateUsedTileCoords();
            REQUIRE(Level->map->addLandmark(place, fresh));
            fresh->tileRevealed(place);
        }
        steps(5);
    }
    // The state that the fed caves have to reach, whether they were fed before the save or the ore
    // was still on its way. Enough time must have passed before the call, as the drone needs a
    // while to come out.
    void checkFed() {
        CHECK(as<SharedUse>(cave("ScannerCave"))->canUse(tarrow(), 0));
        CHECK(cave("DroneCave")->child<DroneDispatcher>()->getOwnDrones().size() == 1);
        CHECK(as<SharedUse>(cave("LunarNewYearDragonCave"))->canUse(tarrow(), 0));
        CHECK(count("drillbot") == 2);
    }
};
} // namespace

TEST_CASE("a skin that was found in a saved run is still worn when the run continues") {
    TemporaryFolder folder;
    Miner player(folder);
    player.begin();
    // skin3 is worn but isn't among the unlocked skins yet; it is just noted for unlocking. A
    // check against unlockedSkins alone would take it off when the run continues.
    GameWorld->unlockedSkins["tarrow1"] = {"skin1"};
    GameWorld->newSkinsToUnlock = {"skin3"}; // as at the end of a run
    player.tarrow()->setSkin("skin3", "color0");
    Level->loadout->tarrow()->skinId = "skin3";
    player.leave();
    REQUIRE(player.goOn());
    CHECK(player.tarrow()->skinId == "skin3");
}

TEST_CASE("two quick taps on a new game don't replace a saved run; a later one does") {
    TemporaryFolder folder;
    Miner player(folder);
    player.begin();
    player.leave();
    // Three presses, 8 steps apart, must all count as too quick and leave the player in the title.
    // After a pause of a second, a single press leads to the loadout.
    for (int tap = 0; tap < 3; ++tap) player.find("SingleplayerButton")->press(), player.steps(8);
    player.seconds(1);
    CHECK(StageManager->isInTitle());
    player.find("SingleplayerButton")->press();
    player.seconds(2);
    CHECK(StageManager->isInLoadout());
}

TEST_CASE("Continue leads back to the same spot, with the same load on the line") {
    TemporaryFolder folder;
    Folder files(folder.path);
    Dict before;
    Vec2 place;
    {
        Miner miner(folder);
        miner.begin();
        miner.work();
        place = miner.tarrow()->position();
        CHECK(miner.tarrow()->carriedCarryables.size() == 1);
        miner.leave();
        before = savedRun(files);
        REQUIRE(before.get("version") == SaveGameService::SAVE_VERSION);
    }
    Miner miner(folder);
    REQUIRE(miner.goOn());
    // Saves again right after loading, so that the differences between the two files come from
    // loading and from hardly any play.
    SaveGame->saveRollingSavegame(true);
    Dict after = savedRun(files);
    Ids different;
    compare(before, after, "", different);
    // The counters of saves and loads have to change, so lines that name them are passed over. Any
    // other difference fails the test and is printed.
    for (auto& line : different)
        if (line.find("team1.saves") == line.npos && line.find("team1.loads") == line.npos) FAIL_CHECK(line);
    CHECK(after.get("RunStats").dict().get("team1.loads") == 1);
    CHECK(miner.tarrow()->position().distanceTo(place) < 5);
    CHECK(miner.tarrow()->carriedCarryables.size() == 1);
    CHECK(holds(GameWorld->boughtUpgrades, "player1.drill1"));
    miner.seconds(5);
    miner.leave();
    REQUIRE(miner.goOn()); // the run can also be continued in the same program
    CHECK(miner.tarrow()->carriedCarryables.size() == 1);
    CHECK(GameWorld->loadCount == 1);
}

TEST_CASE("caves go on where they were left: a fuse, a door that opens, fruit that grows back") {
    TemporaryFolder folder;
    {
        Delver miner(folder);
        miner.begin();
        miner.layCaves();
        // Fruit 2 is used up before the save. Afterwards 2 must still be gone while 1 can be used,
        // so the state is kept for each fruit and not for the tree as a whole.
        as<SharedUse>(cave("IronTreeCave"))->use(miner.tarrow(), 2);
        feed("ScannerCave", "LeftRes"), feed("DroneCave");
        miner.seconds(1.5);
        auto bomb = Level->drops->networkSpawn({.type = "cavebomb", .position = miner.tarrow()->position()});
        // Picking the bomb up and dropping it again lights the fuse. The bomb has to be there
        // right after loading and be gone 8 seconds later.
        Level->drops->networkPickup(bomb, "player1"), Level->drops->networkDrop(bomb, "player1");
        // These are fed just 3 steps before leaving, while the first two had 1.5 seconds. The save
        // therefore meets the caves at different stages of their work.
        feed("ScannerCave", "RightRes"), feed("VovidededCave"), feed("LunarNewYearDragonCave");
        miner.steps(3);
        miner.leave();
    }
    Delver miner(folder);
    REQUIRE(miner.goOn());
    CHECK(count("cavebomb") == 1);
    CHECK(!as<SharedUse>(cave("IronTreeCave"))->canUse(miner.tarrow(), 2));
    CHECK(as<SharedUse>(cave("IronTreeCave"))->canUse(miner.tarrow(), 1));
    miner.seconds(8);
    miner.checkFed();
    CHECK(count("cavebomb") == 0);
    for (auto& [scene, place] : CAVES) CHECK(cave(scene)->isVisible());
}

TEST_CASE("ore that floats into a cave while the run is saved arrives there once the run continues") {
    TemporaryFolder folder, moment;
    ptrdiff_t others = 0;
    auto lumps = [] { return count("iron") + count("water") + count("sand"); };
    {
        Delver miner(folder);
        miner.begin();
        miner.layCaves();
        // The hall may already contain ore, so the later checks count relative to this number.
        others = lumps();
        std::vector<Carryable*> fed;
        for (auto [scene, grabber] : {std::pair{"ScannerCave", "LeftRes"},
                                      {"ScannerCave", "RightRes"},
                                      {"DroneCave", "ResourceGrabber"},
                                      {"VovidededCave", "ResourceGrabber"},
                                      {"LunarNewYearDragonCave", "ResourceGrabber"}})
            fed.push_back(feed(scene, grabber, {-18, -14}));
        // Six steps are enough for the grabbers to take hold of the ore, but not for it to arrive:
        // all five lumps still exist and are marked as independent.
        miner.steps(6);
        REQUIRE(lumps() == others + 5);
        for (Carryable* lump : fed) CHECK(lump->independent);
        SaveGame->saveRollingSavegame(true);
        // The copy fixes the files at this moment. Whatever the first program writes afterwards
        // doesn't reach the run that is continued.
        std::filesystem::copy(folder.path, moment.path,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
    }
    Delver miner(moment);
    REQUIRE(miner.goOn());
    // Waits in steps of 0.1 seconds, 5 seconds at most, and goes on as soon as the five lumps have
    // been taken in.
    for (int patience = 50; patience > 0 && lumps() != others; --patience) miner.seconds(0.1);
    CHECK(lumps() == others); // the cave's drone hasn't come out yet
    miner.seconds(8);
    miner.checkFed();
}

TEST_CASE("seeds, trees, nets, lifts, furnaces and packers go on in a continued run") {
    constexpr int DEEP = 12;
    TemporaryFolder folder;
    auto packer = [](Miner& miner) { return miner.tarrow()->child<ResourcePacker>(); };
    auto drop = [](const char* type) {
        for (auto& [uid, drop] : Level->drops->drops)
            if (drop && drop->type == type) return drop.get();
        return static_cast<Carryable*>(nullptr);
    };
    // Puts the state of several gadgets into a list of texts, such as "iron green" for an unripe
    // fruit, so that a single comparison covers them before and after loading. Everything is
    // looked up anew at each call.
    auto seen = [&] {
        Ids all;
        auto tree = Level->map->child<MineralTrees>()->treeOf(99);
        REQUIRE(tree);
        for (auto& fruit : tree->record.fruits)
            all.push_back(fruit.type + (fruit.isRipe() ? " ripe" : " green"));
        // Adds up the loads of all orbs, because ore may sit on a different orb from one moment to
        // the next.
        size_t loads = 0;
        for (LiftOrb* orb : Level->map->child<Lift>("team1-Lift")->orbs())
            loads += orb->record().loads.size();
        all.push_back(formatted("%d on orbs", int(loads)));
        auto seed = as<Seed>(drop("seed"));
        auto net = as<PackedDrop>(drop("pack"));
        REQUIRE(seed);
        REQUIRE(net);
        all.push_back(formatted("%d seeds, %d in a net", int(seed->phase), int(net->pack.lumps.size())));
        for (auto key : {"team1.furnace.ironstack", "team1.furnace.isburningiron", "team1.inventory.iron",
                         "player1.resourcepacker.chargesremaining"})
            all.push_back(toPlain(Data->of(key)));
        return all;
    };
    Ids before;
    double growth = 0, recharge = 0;
    {
        Miner miner(folder);
        miner.begin();
        for (auto id : {"lift", "liftorbs", "furnace", "player1.resourcepacker"})
            GameWorld->addUpgrade(id, "team1");
        Data->apply("team1.inventory.iron", 5);
        miner.openGallery(DEEP);
        // Gives a place in the gallery, which lies in row 11. The seed, the net, the tree and the
        // Tarrow get columns of their own, while the iron for the lift goes to column 0, at the
        // foot of the shaft.
        auto at = [](int x) { return Level->map->getTilePos({x, DEEP - 1}); };
        auto spawn = [&](const char* type, Vec2 place, Bytes data = {}) {
            Level->drops->networkSpawn({.type = type, .position = place, .team = "team1", .data = data});
        };
        spawn("seed", at(6));
        PackedDrop::Contents net{.lumps = {{PackedDrop::IRON, {-5, 0}}, {PackedDrop::SAND, {5, 0}}},
                                 .size = 0.45};
        spawn("pack", at(4), net.bytes());
        auto trees = Level->map->child<MineralTrees>();
        trees->plant(99, "team1", {2, DEEP});
        // The record is copied, changed and set back as a whole, which brings the tree to a late
        // stage without waiting for it to grow.
        TreeRecord grown = trees->treeOf(99)->record;
        grown.stage = TreeRecord::WIDE, grown.growthCooldown = 15;
        grown.fruits = {{"iron", 0, false}, {"water", 2, false}};
        trees->treeOf(99)->set(grown);
        miner.tarrow()->teleport(at(7));
        miner.seconds(DEEP + 4);
        // Using the packer starts the recharge whose remaining time is compared after loading.
        CHECK(packer(miner)->executeSpecial1(miner.tarrow()));
        Level->getKolv("team1")
            ->descendant<FurnaceStation>("FurnaceStation*")
            ->fuelSelected(miner.tarrow(), "iron");
        for (int i = 0; i < 3; ++i) spawn("iron", at(0));
        // Waits up to 5 seconds for all three lumps to be on orbs. If that doesn't happen, the
        // test still goes on, as long as the orbs carry at least one.
        for (int patience = 50; patience > 0 && !holds(seen(), "3 on orbs"); --patience) miner.seconds(0.1);
        miner.seconds(0.5); // ore may fall off when an orb of the lift starts to move
        before = seen();
        CHECK_FALSE(holds(before, "0 on orbs"));
        // Measured right before leaving, so that as little as possible is added to the difference
        // allowed below.
        growth = as<Seed>(drop("seed"))->countDown, recharge = packer(miner)->remainingRechargeTime;
        miner.leave();
    }
    Miner miner(folder);
    REQUIRE(miner.goOn());
    CHECK(seen() == before);
    // doctest takes the tolerance times one more than the larger value. For a countdown of 10, an
    // epsilon of 0.1 thus allows a difference of about 1.1.
    CHECK(as<Seed>(drop("seed"))->countDown == doctest::Approx(growth).epsilon(0.1));
    CHECK(packer(miner)->remainingRechargeTime == doctest::Approx(recharge).epsilon(0.1));
}

TEST_CASE("drillbots, charges, probes, extractors and drillers go on in a continued run") {
    constexpr int DEEP = 12;
    // Two rows below the floor's upper edge at row 12, so the ore can't be seen from the gallery
    // and a marker there must come from the probe.
    constexpr Vec2i HIDDEN_ORE(4, DEEP + 2);
    TemporaryFolder folder;
    auto drop = [](const char* type) {
        for (auto& [uid, drop] : Level->drops->drops)
            if (drop && drop->type == type) return drop.get();
        return static_cast<Carryable*>(nullptr);
    };
    auto robot = [&] { return as<Drillbot>(drop("drillbot")); };
    auto charge = [&] { return as<Mine>(drop("mine")); };
    auto extractor = [&] { return as<Extractor>(drop("extractor")); };
    // at() throws if there is no side driller, so the property drill.sides=1 has to be applied
    // before this is called.
    auto driller = [] { return Level->map->descendant<Drill>("team1-*")->sideDrillers.at(0); };
    auto lumps = [] {
        auto all = Level->drops->getAllDrops();
        return std::ranges::count_if(all, [](auto& entry) { return entry.second->type == "iron"; });
    };
    auto isMarked = [&] {
        return std::ranges::any_of(ProbeMarker::allOf("team1"),
                                   [&](auto& marker) { return marker->tileCoord == HIDDEN_ORE; });
    };
    double sleep = 0, fuse = 0, height = 0;
    {
        Miner miner(folder);
        miner.begin();
        for (auto id : {"drillingrig", "drillbot", "player1.probe"}) GameWorld->addUpgrade(id, "team1");
        // These values shape the timing: one robot that drills very weakly, an extractor that
        // works quickly, and a drill that extends fast and has one side driller.
        for (auto change : {"drillbot.amount=1", "drillbot.drillstrength=0.01", "drillbot.sleeptime=0.9",
                            "extractor.processingtime=2", "extractor.additionalresources=1",
                            "drill.extensionspeed=60", "drill.sides=1"})
            Data->applyPropertyChange(PropertyChange("team1." + std::string(change)));
        for (int y = -1; y <= 1; ++y) // no hole beside the ore may show it from the gallery
            for (int x = -1; x <= 1; ++x)
                Level->map->getTileData().setResourcev(HIDDEN_ORE + Vec2i(x, y), TILE_DIRT_START);
        // The loop before also covers the ore's own cell, so the iron has to be set after it.
        Level->map->getTileData().setResourcev(HIDDEN_ORE, TILE_IRON);
        miner.openGallery(DEEP);
        // openGallery() turns this cell into rock, so the ore must come afterwards. It lies next
        // to the extractor, which is put into the shaft at {0, 8}.
        Level->map->tilesNode->networkChangeTileType({1, 8}, TILE_IRON);
        Level->map->getTile({1, 8})->richness = 50;
        auto spawn = [](const char* type, Vec2i cell, std::vector<std::string> carriers = {}) {
            return Level->drops->networkSpawn({.type = type,
                                               .position = Level->map->getTilePos(cell),
                                               .team = "team1",
                                               .carriers = carriers});
        };
        auto head = Level->map->descendant<Drill>("team1-*")->shafts[0]->head;
        // The drill head is set to 12 * 24 - 1 = 287, one unit above the floor of the shaft, so
        // that the test needn't wait for it to extend.
        head->setMotion({.position = {0, DEEP * 24.0 - 1}});
        spawn("drillbot", {6, DEEP - 1}), spawn("extractor", {0, 8});
        robot()->setDirection(Vec2i::RIGHT); // away from the driller, which would wake the robot
        miner.seconds(9);
        // Waits up to 30 seconds for the robot to fall asleep. The REQUIRE further down fails if
        // it never does.
        for (int patience = 60; patience > 0 && robot()->state != Drillbot::SLEEPING; --patience)
            miner.seconds(0.5);
        // The Tarrow stands in the column of the hidden ore, two tiles above the gallery's floor
        // row, when it uses the probe.
        miner.tarrow()->teleport(Level->map->getTilePos({4, DEEP - 1}));
        miner.steps(2);
        miner.tap("tarrow_gadget1");
        miner.seconds(1);
        // The charge is created in the player's hands and then dropped, since it is the drop that
        // sets it off.
        Carryable* burning = spawn("mine", {5, DEEP - 1}, {"player1"});
        miner.steps(3);
        Level->drops->networkDrop(burning, "player1");
        miner.tarrow()->teleport(driller()->globalPosition());
        miner.steps(3);
        // The key is pressed and not released, so the driller is still held when the run is saved.
        miner.press("ui_select");
        miner.seconds(0.5);
        // Makes sure that everything is in the middle of its work. Otherwise the checks after
        // loading could pass without anything having been kept.
        REQUIRE(driller()->grabber);
        REQUIRE(robot()->state == Drillbot::SLEEPING);
        REQUIRE(extractor()->phase == Extractor::Phase::Working);
        REQUIRE(isMarked());
        sleep = robot()->remainingSleepTime, fuse = charge()->untilExplosion, height = driller()->goalPos;
        CHECK(fuse > 1);
        miner.leave();
    }
    Miner miner(folder);
    REQUIRE(miner.goOn());
    CHECK(robot()->state == Drillbot::SLEEPING);
    CHECK(robot()->remainingSleepTime == doctest::Approx(sleep).epsilon(0.1));
    REQUIRE(charge());
    CHECK(charge()->activated);
    CHECK(charge()->untilExplosion == doctest::Approx(fuse).epsilon(0.3));
    CHECK(extractor()->phase == Extractor::Phase::Working);
    // One tile is 24 units high, so the driller may have moved by less than a tile.
    CHECK(std::abs(driller()->goalPos - height) < 24);
    CHECK(isMarked());
    auto before = lumps();
    miner.seconds(5);
    CHECK_FALSE(charge());
    CHECK(lumps() > before);
    // Nobody holds the key in the new program, so the driller must have let go of the player.
    CHECK_FALSE(driller()->grabber);
    miner.seconds(12);
    CHECK(ProbeMarker::allOf("team1").empty());
    CHECK_FALSE(driller()->areSidesRetracted());
}

TEST_CASE("repellents and teleporters go on in a continued run") {
    TemporaryFolder folder;
    auto station = [] { return TeleporterStation::of("team1"); };
    auto growth = [] { return Data->real("team1.repellent.currentgrowth"); };
    auto eye = [] { return as<TeleporterEye>(tree().first(TeleporterEye::groupOf("player1"))); };
    Vec2 place;
    {
        Miner miner(folder);
        miner.begin();
        miner.work();
        for (auto id : {"repellent", "teleporter", "player1.tarrowonewayteleporter"})
            GameWorld->addUpgrade(id, "team1");
        miner.steps(2);
        CHECK(station()->useHit(miner.tarrow()));
        miner.seconds(0.5);
        REQUIRE(station()->teleporter());
        // The pod has to be let go by everyone before it is moved, or a carrier would pull it away
        // from its new place.
        Level->drops->networkDropFromAll(station()->teleporter());
        station()->teleporter()->teleport(Level->map->getTilePos({0, 3}));
        miner.tarrow()->teleport(Level->map->getTilePos({0, 2}));
        miner.seconds(0.3);
        miner.tap("tarrow_gadget2");
        miner.seconds(0.3);
        REQUIRE(eye());
        GameWorld->runStarted = true;
        Data->apply("team1.repellent.currentgrowth", 0.5);
        miner.seconds(1);
        // Measured after the second of play, so the pod has come to rest where the save will find
        // it.
        place = station()->teleporter()->position();
        miner.leave();
    }
    Miner miner(folder);
    REQUIRE(miner.goOn());
    // The pod stands in the mine, so the station must not believe that it still holds one. It
    // would otherwise be there twice.
    CHECK_FALSE(station()->hasTeleporter);
    auto pod = station()->teleporter();
    REQUIRE(pod);
    CHECK(pod->position().distanceTo(place) < 5);
    double before = growth();
    CHECK(before == doctest::Approx(0.5).epsilon(0.1));
    miner.seconds(1);
    CHECK(growth() > before);
    // Using the pod brings the Tarrow up to the station, which shows that the two still know each
    // other after loading.
    CHECK(pod->useHit(miner.tarrow()));
    miner.seconds(3.5);
    CHECK(miner.tarrow()->globalPosition().distanceTo(station()->teleportPosition()) < 40);

    REQUIRE(eye());
    // The place is noted before the tap, because the eye may be gone once the Tarrow has jumped to
    // it.
    place = eye()->position();
    miner.tap("tarrow_gadget2");
    miner.seconds(2);
    CHECK(miner.tarrow()->position().distanceTo(place) < 24);
}

TEST_CASE("drones, orchards, blasters, cannons and converters go on in a continued run") {
    TemporaryFolder folder;
    auto cannon = [] { return atKolv<AutoCannon>("AutoCannon*"); };
    auto converter = [] { return atKolv<Converter>("Converter*"); };
    auto drone = [] { return atKolv<DroneDispatcher>("Dispatcher")->getOwnDrones().at(0); };
    auto of = [](std::string_view key) { return Data->real("team1", key); };
    Vec2 place;
    double left;
    {
        Miner miner(folder);
        miner.begin();
        miner.work();
        // Clears the ore that work() has left lying about, so that the stock of iron can be
        // checked exactly later.
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
        for (auto id : {"droneyard", "orchard", "autocannon", "converter", "player1.suitblaster"})
            GameWorld->addUpgrade(id, "team1");
        miner.steps(3);
        // The probe is a sibling of the cannon, recognised by its actor. Setting its share to 1
        // moves the cannon before its place is noted.
        for (auto& node : cannon()->parent()->children())
            if (auto probe = as<PathProbe>(node.get()); probe && probe->actor.get() == cannon())
                probe->setShare(1);
        Data->apply("team1.inventory.water", 1), Data->apply("team1.orchard.currentgrowth", 0.5);
        Data->apply("team1.suitblaster.maxcharge", 2), Data->apply("player1.suitblaster.charge", 1.5);
        GameWorld->runStarted = true;
        CHECK(converter()->use(miner.tarrow(), int(ConversionType::WATER_TO_IRON)));
        // Takes the drone's present errand, changes it to a way home with one piece of iron, and
        // gives it back. The save thus meets a loaded drone without waiting for one.
        Errand loaded = drone()->now();
        loaded.cargo = {"iron"}, loaded.state = Errand::RETRIEVE;
        loaded.position = Level->map->getTilePos({0, 3});
        drone()->take(loaded);
        miner.steps(5);
        place = cannon()->position(), left = converter()->processingCountdown;
        miner.leave();
    }
    Miner miner(folder);
    REQUIRE(miner.goOn());
    CHECK(cannon()->position().distanceTo(place) < 1);
    CHECK(converter()->state == Converter::State::PROCESSING);
    CHECK(converter()->processingCountdown == doctest::Approx(left).epsilon(0.1));
    CHECK(drone()->isLoaded());
    CHECK(Data->real("player1.suitblaster.charge") == doctest::Approx(1.5).epsilon(0.1));
    double iron = of(".inventory.iron"), growth = of(".orchard.currentgrowth");
    CHECK(growth == doctest::Approx(0.5).epsilon(0.1));
    // The rest of the countdown and one second more let the converter finish, after which the
    // stock has to be larger by exactly one.
    miner.seconds(left + 1);
    CHECK(of(".orchard.currentgrowth") > growth);
    CHECK(of(".inventory.iron") == iron + 1);
    CHECK(converter()->state == Converter::State::READY);
}

TEST_CASE("a save in which a team has the same gadget twice continues with both") {
    TemporaryFolder folder;
    {
        Miner miner(folder);
        miner.begin();
        for (int i = 0; i < 2; ++i) GameWorld->addUpgrade("drillbot", "team1");
        miner.seconds(1);
        miner.leave();
    }
    Miner miner(folder);
    std::vector<std::string> warnings;
    // Listening starts after the title has been reached, so just the warnings that come with
    // continuing the run are collected.
    miner.log.listen([&](Log::Level level, std::string_view line) {
        if (level == Log::Level::Warning) warnings.emplace_back(line);
    });
    REQUIRE(miner.goOn());
    CHECK(Level->getKolv("team1")->getCellarGadgets().size() == 2);
    CHECK(warnings.empty());
}

TEST_CASE("a gadget in the cellar goes on in a run that an earlier version has saved") {
    TemporaryFolder folder;
    auto converter = [] { return atKolv<Converter>("Converter*"); };
    {
        Miner miner(folder);
        miner.begin();
        GameWorld->addUpgrade("converter", "team1");
        miner.steps(3);
        Data->apply("team1.inventory.water", 1);
        CHECK(converter()->use(miner.tarrow(), int(ConversionType::WATER_TO_IRON)));
        miner.steps(5);
        miner.leave();
    }
    Folder own(folder.path);
    // Rewrites the paths in the save to the ones the older layout used, with Cellar/ContainerRight
    // in place of Cellar/Gadgets.
    std::string now = readSealed(own, NEWEST, "").text,
                older = replaced(now, "/Cellar/Gadgets/", "/Cellar/ContainerRight/");
    // If the path weren't in the save, the replacement would do nothing and the test would prove
    // nothing.
    REQUIRE(older != now);
    writeSealed(own, NEWEST, older, "");
    Miner miner(folder);
    REQUIRE(miner.goOn());
    CHECK(converter()->state == Converter::State::PROCESSING);
}

TEST_CASE("each object that is saved has the same values after loading") {
    Night night;
    night.start();
    int count = 0;
    for (auto& path : scenesIn("content")) {
        // Gives null for a scene that can't be made or isn't saveable. In the second case the node
        // is freed here, as nobody else would do it.
        auto fresh = [&]() -> Saveable* {
            Node* node = makeScene(path);
            bool isSaved = node && node->isIn("saveable");
            if (!isSaved && node) node->free();
            return isSaved ? as<Saveable>(node) : nullptr;
        };
        // A new object lacks the number and place that reading a save gives it. So only the second and third
        // copies are compared.
        std::string text;
        // The first copy writes a record, the second reads and rewrites it, and the third reads
        // that and must write the same text. The comparison comes before text is overwritten.
        for (int copy = 0; copy < 3; ++copy) {
            Saveable* thing = fresh();
            if (!thing) break;
            CAPTURE(path);
            if (copy > 0) thing->deserialize(fromJson(text).dict());
            Dict record = thing->serialize();
            count += copy == 0;
            CHECK(record.has("meta.priority"));
            if (copy == 2) CHECK(toJson(record) == text);
            text = toJson(record);
            as<Node>(thing)->freeNow();
            night.steps(1);
        }
    }
    // Guards against a search that finds hardly any scenes, in which case the loop would pass
    // without testing much.
    CHECK(count > 15);
}

TEST_CASE("a run that can't be read gives way to the one before; with none left nothing is changed") {
    TemporaryFolder home;
    Folder source(home.path);
    // The first program begins a run and the second continues it. Each saves once more, which is
    // what gives savegame_1 besides savegame_0.
    for (int program : {0, 1}) {
        Miner miner(home);
        program == 0 ? miner.begin() : void(miner.goOn(5));
        miner.seconds(1);
        SaveGame->saveRollingSavegame(true);
    }
    REQUIRE(source.exists("singleplayer/savegame_1.json"));
    // Seals the run again after the change, so the file itself reads well and just its content is
    // at fault.
    auto rewrite = [](const Folder& folder, const std::string& path, auto change) {
        Dict run = savedRun(folder, path);
        change(run);
        writeSealed(folder, path, toJson(run), "");
    };
    // The faults get the slot without an ending, because a slot consists of two files: the .json
    // and the _map.mine.
    const std::pair<const char*, std::function<void(const Folder&, const std::string&)>> FAULTS[] = {
        {"cut short",
         [](auto& folder, auto& slot) {
             auto bytes = *folder.readBytes(slot + ".json");
             bytes.resize(bytes.size() / 2);
             folder.writeBytes(slot + ".json", bytes);
         }},
        {"one byte changed",
         [](auto& folder, auto& slot) {
             auto bytes = *folder.readBytes(slot + ".json");
             bytes[bytes.size() / 2] ^= 1;
             folder.writeBytes(slot + ".json", bytes);
         }},
        {"empty", [](auto& folder, auto& slot) { folder.writeText(slot + ".json", ""); }},
        {"a list", [](auto& folder, auto& slot) { writeSealed(folder, slot + ".json", "[1]", ""); }},
        {"another format",
         [&](auto& folder, auto& slot) {
             rewrite(folder, slot + ".json", [](Dict& run) { run.set("version", 3); });
         }},
        {"no mine", [](auto& folder, auto& slot) { folder.remove(slot + "_map.mine"); }},
        {"infinite",
         [&](auto& folder, auto& slot) {
             rewrite(folder, slot + ".json",
                     [](Dict& run) { run.set("Data", R"({"team1.kolv.health": inf})"); });
         }},
    };
    for (auto& [name, spoil] : FAULTS)
        for (bool all : {false, true}) {
            CAPTURE(name);
            CAPTURE(all);
            TemporaryFolder copy;
            std::filesystem::copy(home.path, copy.path,
                                  std::filesystem::copy_options::recursive |
                                      std::filesystem::copy_options::overwrite_existing);
            Folder folder(copy.path);
            spoil(folder, "singleplayer/savegame_0");
            if (all) spoil(folder, "singleplayer/savegame_1");
            // Read after the damage was done: the damaged file itself must stay as it is, both
            // when an older run steps in and when none can.
            auto before = folder.readBytes("singleplayer/savegame_0.json");
            Miner miner(copy);
            // Continuing works exactly when one slot is still good. Then a popup tells the player
            // about it; otherwise an error stage takes the place of the level.
            CHECK(miner.goOn(4) == !all);
            miner.seconds(1);
            CHECK(miner.takeErrors().size() >= 1);
            CHECK(StageManager->currentStage->name().starts_with("SaveError") == all);
            CHECK(bool(StageManager->descendant<SaveFallbackPopup>("SaveFallbackPopup")) == !all);
            CHECK(folder.readBytes("singleplayer/savegame_0.json") == before);
        }
}

TEST_CASE("a save that names foreign scenes, paths and ids doesn't crash the game") {
    TemporaryFolder home;
    Folder folder(home.path);
    {
        Miner miner(home);
        miner.begin();
        miner.seconds(1);
        SaveGame->saveRollingSavegame(true);
    }
    Dict run = savedRun(folder);
    List things;
    // Combines four scenes, five kinds and three paths into 60 records. Among them are real scenes
    // that don't belong here, a path that leaves the game's folder and a scene that doesn't exist.
    for (auto scene : {"game/Game", "content/kolv/Kolv", "../../etc/passwd", "no/such/Thing"})
        for (auto kind : {"chamber", "cave", "generic", "station", "nonsense"})
            for (auto path : {"/StageManager", "/Data/x", "/StageManager/LevelStage/LevelStage/Map/x"})
                things.push(Dict{{"meta.priority", 100},
                                 {"meta.kind", kind},
                                 {"meta.filename", scene},
                                 {"meta.scenepath", scene},
                                 {"meta.path", path},
                                 {"meta.name", "x"},
                                 {"coord", "(900, -900)"}});
    run.get("Objects").dict().set("150", things);
    // The ids cover an unknown upgrade, an unknown player, empty parts and a thing that isn't
    // bought like an upgrade. The next two entries have the wrong type.
    run.set("BoughtUpgrades", List{"team1.gone", "player9.gone", "", ".", "team1.kolv1"});
    run.set("Monsters", "{\"team1\": 3}");
    run.set("camPositionsByPlayerId", List{1});
    folder.writeText(NEWEST, toJson(run)); // written without encryption
    Miner miner(home);
    // The result is ignored, since the run may continue or be refused. What counts is that some
    // stage is still there.
    miner.goOn(4);
    miner.seconds(3);
    miner.takeErrors();
    CHECK(StageManager->currentStage);
}

TEST_CASE("loose ore lies where it lay when the run was saved, also in a save of the older format") {
    TemporaryFolder home;
    Folder folder(home.path);
    // Keyed by the number of each drop, which the save keeps, so that every piece can be compared
    // with itself.
    auto places = [] {
        std::map<int, Vec2> all;
        for (auto& [uid, drop] : Level->drops->getAllDrops()) all[uid] = drop->globalPosition();
        return all;
    };
    std::map<int, Vec2> before;
    std::string heap;
    {
        Miner miner(home);
        miner.begin();
        for (auto type : {"iron", "water", "sand", "iron"})
            Level->drops->networkSpawn({.type = type, .position = Level->map->getTilePos({0, 0})});
        miner.seconds(5);
        // Cuts the stage's path and the slash after it from the path of the drops, because the
        // paths in the records start below the stage.
        heap = Level->drops->treePath().substr(Level->stage->treePath().size() + 1);
        SaveGame->saveRollingSavegame(true);
        before = places();
        REQUIRE(before.size() >= 4);
    }
    const std::string saved = toJson(savedRun(folder));
    for (bool isOld : {false, true}) {
        CAPTURE(isOld);
        Dict run = fromJson(saved).dict();
        List records;
        for (auto& entry : run.get("Objects").dict().get("100").list()) {
            Dict kind = entry.dict();
            bool isLoose = kind.get("meta.kind") == "loose";
            // The extra piece has a number but no place or rotation, and it stands first, so a
            // reader that gave up there would lose the rest.
            if (!isOld && isLoose) { // a damaged piece costs none of the others
                List pieces{List{7}};
                for (auto& piece : kind.get("pieces").list()) pieces.push(piece);
                kind.set("pieces", pieces);
            }
            if (!isOld || !isLoose) records.push(kind);
            // A piece is a list of number, position and rotation. For the older format each one
            // becomes a record of its own, so number 12 turns into "Piece12" below the heap.
            for (auto& piece : isOld ? kind.get("pieces").list() : List()) {
                std::string name = "Piece" + toText(piece.list()[0].whole());
                records.push(Dict{{"meta.kind", "generic"},
                                  {"meta.name", name},
                                  {"meta.path", heap + "/" + name},
                                  {"meta.filename", kind.get("meta.filename")},
                                  {"teamId", kind.get("teamId")},
                                  {"UID", piece.list()[0]},
                                  {"meta.position", piece.list()[1]},
                                  {"meta.rotation", piece.list()[2]}});
            }
        }
        run.get("Objects").dict().set("100", records);
        folder.writeText(NEWEST, toJson(run));
        Miner miner(home);
        REQUIRE(miner.goOn());
        auto after = places();
        CHECK(after.size() == before.size());
        // A lost piece would appear at the origin here, as the map makes an empty entry for it;
        // the comparison of sizes above reports it as well.
        for (auto& [uid, place] : before) CHECK(after[uid].distanceTo(place) < 2);
    }
}

TEST_CASE("a player who joins a continued run gets the free Tarrow at its saved place") {
    TemporaryFolder home;
    Files files = withMeeting();
    files.player = Folder(home.path);
    auto places = saveFor(2, home);
    Session party(0, {.delay = 0.1}, files);
    party[0];
    GameWorld->grantContent();
    moveSecondAway(home, ONLINE_ENET);
    SaveGame->loadRollingSavegame("multiplayer");
    party.seconds(4);
    party[0];
    REQUIRE(StageManager->isInLevel());
    CHECK(SaveGame->loadResult == SaveGameService::Result::OK);
    // player2 was taken off the local players, so that Tarrow stays away until the guest comes.
    CHECK(Tarrows->getAll().size() == 1);
    size_t guest = party.come();
    party.seconds(1);
    // Both machines have to agree on the place, and the guest must also have received the map.
    for (size_t peer : {size_t(0), guest}) {
        party[peer];
        REQUIRE(Tarrows->getTarrow("player2"));
        CHECK(Tarrows->getTarrow("player2")->position().distanceTo(places[1]) < 40);
        CHECK(Level->map->getTileData().getUsedHardnessCells().size() > 0);
    }
}

TEST_CASE("a run saved among friends of a store continues there, but not without that store") {
    TemporaryFolder home, folder;
    saveFor(2, home);
    moveSecondAway(home, ONLINE_PLATFORM);
    for (bool hasStore : {true, false}) {
        Player player(home);
        Options->allowOnlineMultiplayer = true;
        // Without this branch no store is set up, and the same save has to be refused with one
        // error while the player stays in the title.
        if (hasStore) {
            auto store = make<StoreFacade>();
            store->API = std::make_unique<TrialStore>(folder.path, "Anna");
            Platform->setFacade(store);
            store->init();
        }
        player.toTitle();
        SaveGame->loadRollingSavegame("multiplayer");
        player.seconds(3);
        CHECK((Network->multiplayerMode == ONLINE_PLATFORM) == hasStore);
        if (hasStore) {
            // The run isn't loaded straight away: the host first joins with a device, takes
            // player1 and walks into the start area.
            REQUIRE(StageManager->isInDeviceSelection());
            player.tap("ui_accept");
            player.seconds(0.5);
            as<DeviceSelectionStage>(StageManager->currentStage)->changeTarrow(Tarrows->first(), "player1");
            player.seconds(0.5);
            setOffTogether(player);
        } else
            CHECK(StageManager->isInTitle());
        CHECK((SaveGame->loadResult == SaveGameService::Result::OK) == hasStore);
        CHECK(player.takeErrors().size() == (hasStore ? 0 : 1));
    }
}

TEST_CASE("players who continue a run together first choose which device plays which Tarrow") {
    TemporaryFolder home;
    auto places = saveFor(3, home);
    Player player(home);
    player.toTitle();
    for (int pad : {0, 1}) input().connectPad(pad, "pad");
    // On the first pass the players go back to the title, which has to drop the save that was
    // waiting. The second pass shows that the run can still be chosen afterwards.
    for (bool goesOn : {false, true}) {
        player.tapAll({"ui_accept", "ui_accept"});
        player.seconds(2);
        REQUIRE(StageManager->isInDeviceSelection());
        CHECK(SaveGame->currentLoadingSavegame);
        if (goesOn) break;
        StageManager->startStage("stages/title/title"); // the players change their minds
        player.seconds(3);
        CHECK_FALSE(SaveGame->currentLoadingSavegame);
    }
    for (int device : {0, 1, 2}) player.tapAll({"ui_accept"}, device);
    player.seconds(0.5);
    REQUIRE(Tarrows->getAll().size() == 3);
    for (int device : {0, 1, 2}) { // each player uses another device than before
        // Shifts the choice by one: device 0 takes player2, device 1 takes player3 and device 2
        // takes player1.
        auto wanted = "player" + std::to_string((device + 1) % 3 + 1);
        for (auto& child : player.find<Control>("GridContainerAllTeams")->children())
            if (auto choice = as<LoadoutChoice>(child.get()); choice && choice->id == wanted)
                Tarrows->getLocalTarrowByDeviceId(device)->teleport(choice->shownArea().centre());
        player.seconds(0.5);
        player.tap("ui_select", device);
        player.seconds(0.5);
    }
    setOffTogether(player);
    CHECK(SaveGame->loadResult == SaveGameService::Result::OK);
    CHECK(holds(GameWorld->boughtUpgrades, "player1.drill1"));
    for (int device : {0, 1, 2}) {
        // The same shift, counted from 0 to fit the index of places. For device 2 this gives 0, so
        // player1 must stand at places[0].
        int number = (device + 1) % 3;
        Tarrow* tarrow = Tarrows->getTarrow("player" + std::to_string(number + 1));
        REQUIRE(tarrow);
        CHECK(tarrow->deviceId == device);
        CHECK(tarrow->position().distanceTo(places[size_t(number)]) < 10);
    }
}
