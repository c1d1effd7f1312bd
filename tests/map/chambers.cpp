// Chambers are dug out, opened and used, by one or several machines.
#include "content/drop/egg/Egg.h"
#include "content/map/chamber/nest/NestCave.h"
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/chamber/relicswitch/NewCable/CablePath.h"
#include "content/map/chamber/relicswitch/NewCable/CableSegment.h"
#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "content/map/tile/Tile.h"
#include "content/shared/LightLineOfSight.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "tests/carry/Diggers.h"

namespace {
// These are cells of the grid that build() lays out, with x from -14 to 14 and y from -2 to 15.
// The shaft that digTo() digs runs down x = 0. RELIC and both LEVERS share row 8, so the way to
// the left lever at x = -8 passes the relic's own cell at x = -2.
constexpr Vec2i GADGET{-6, 2}, CORE{5, 2}, RELIC{-2, 8}, LEVERS[]{{-8, 8}, {8, 8}}, NEST{9, 12};
constexpr Vec2i SUIT{-12, 5}, PET{10, 5}, EYE{3, 6}; // chambers that appear only on some days of the year

// The same mine on every machine, with a chamber of each kind.
struct Cellar : Diggers {
    // The host is built first because build() copies the host's data to the other machines. The
    // clients are moved to LEVEL_STAGE_SYNC only after that, when each machine has its map.
    explicit Cellar(int clients = 0, Files files = withMeeting()) : Diggers(clients, {}, files) {
        for (size_t i = 0; i < size(); ++i) build(i);
        for (size_t i = 1; i < size(); ++i) tellState(i, LEVEL_STAGE_SYNC);
    }
    // Globals such as Data and Level belong to the machine chosen by on(). The rules are therefore
    // read as a Dict while the host is current and written after the switch. The host must have
    // prepared its clean data by then, or the clients would take over something else.
    void build(size_t i) {
        on(0);
        if (i == 0) GameWorld->prepareCleanData();
        Dict rules = Data->serialize();
        on(i);
        if (i > 0) Data->replaceAll(rules);
        MapData grid;
        for (int y = -2; y < 16; ++y)
            for (int x = -14; x <= 14; ++x) {
                // The entry is cut out of the border above the mine: {0, -1} is border and entry,
                // so it becomes soft and empty, while {1, -1} becomes indestructible border. {0,
                // 0} is neither and becomes plain dirt.
                bool border = y < 0 || y == 15 || std::abs(x) == 14, entry = x == 0 && y < 0;
                grid.setBiomev({x, y}, 0);
                grid.setHardnessv({x, y}, border && !entry ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid.setResourcev({x, y}, entry ? TILE_EMPTY : border ? TILE_BORDER : TILE_DIRT_START);
            }
        auto map = tree().root()->add(makeScene<Map>("content/map/Map"));
        Level->map = map;
        map->biomes = Map::generateBiomes();
        // Fixed placements let the tests name a chamber by its cell. They make eight chambers,
        // since "6" has two cells, and the save test counts on that number. They must be set
        // before init(), which looks up a scene for each key.
        map->chamberPlacements = {{"3", {GADGET}},     {"4", {RELIC}},    {"6", {LEVERS[0], LEVERS[1]}},
                                  {"7", {CORE}},       {"skin3", {SUIT}}, {"pet7", {PET}},
                                  {"followeye", {EYE}}};
        grid.setResourcev(EYE, TILE_SAND);
        map->cavePlacements = {{"nest", {NEST}}};
        // The nest covers 2 by 2 cells, counted row by row: cell 3 gives the offset (1, 1), so
        // NEST + (1, 1) is cleared last. The cells are therefore open before anybody digs, and
        // digTo(NEST) needs no list of further cells.
        for (int cell = 0; cell < 4; ++cell) grid.clearResource(NEST + Vec2i(cell % 2, cell / 2));
        map->setTileData(grid);
        map->init();
        map->addCaves();
        map->revealInitialState();
    }
    static NestCave* nest() { return tree().first<NestCave>("cave"); }
    // The number of lit cables, and of all cables.
    static std::pair<int, int> litCables() {
        // A cable counts as lit when the tint of its first line has an alpha below 0.5. The other
        // lines aren't looked at. The REQUIRE before it also keeps lines()[0] from reading an
        // empty list.
        std::pair<int, int> count;
        for (auto& node : map()->descendant("BackgroundElements")->children())
            if (auto cable = as<CablePath>(node.get())) {
                REQUIRE(cable->lines().size() > 2);
                ++count.second;
                count.first += cable->lines()[0]->selfTint().a < 0.5;
            }
        return count;
    }
    static Map* map() { return Level->map; }
    // Searches the machine that is current, so on() must come first. A missing chamber fails the
    // test here, which means that callers can use the result without a check, or call this just to
    // prove that a chamber exists.
    template <class T = Chamber> static T* at(Vec2i coord) {
        T* found = nullptr;
        tree().each<T>("chamber", [&](T& each) {
            if (each.coord == coord) found = &each;
        });
        REQUIRE(found);
        return found;
    }
    // Digs a way to the chamber and all its cells on the host, which tells the other machines.
    void digOut(Vec2i coord) {
        // The host must be current before at() is evaluated, because the chamber's cells are read
        // from the host's tree. They are offsets from the chamber's coord, and digTo() adds the
        // two.
        on(0);
        digTo(coord, at(coord)->tileCoords);
    }
    // Goes down the shaft to the row of the target and then sideways. For {-6, 2} that is (0, 0)
    // to (0, 2), then x = 0 to -5 in row 2, then the target and its further cells. Cells that come
    // up twice or are already open have no tile and are skipped.
    void digTo(Vec2i coord, std::vector<Vec2i> cells = {}) {
        on(0);
        std::vector<Vec2i> way;
        for (int y = 0; y <= coord.y; ++y) way.emplace_back(0, y);
        for (int x = 0; x != coord.x; x += sign(coord.x)) way.emplace_back(x, coord.y);
        way.push_back(coord);
        for (Vec2i cell : cells) way.push_back(coord + cell);
        for (Vec2i cell : way)
            if (Tile* tile = map()->getTile(cell)) {
                tile->remoteHit({0, 1}, 1000, "team1");
                // A step after each hit lets the next cell be revealed, for getTile() finds
                // nothing in a cell that is still hidden. The host is then chosen again, as the
                // next lookup has to be in its map.
                steps(1);
                on(0);
            }
        steps(3);
        on(0);
    }
    static std::vector<Drop*> finds(const std::string& type) {
        std::vector<Drop*> all;
        for (auto& [uid, drop] : Level->drops->getAllDrops())
            if (auto find = as<Drop>(drop.get()); find && find->type == type) all.push_back(find);
        return all;
    }
    // Sets the position on each machine directly, so no test has to wait until a move has
    // travelled over the net. The last machine stays current afterwards, so a caller that goes on
    // with another one must choose it again.
    void bring(size_t player, Vec2i coord) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            tarrow(player)->setPosition(map()->getTilePos(coord));
        }
    }
};
} // namespace

TEST_CASE("a chamber opens once it is dug out, and gives its find to the player who uses it") {
    Cellar game;
    game.on(0);
    auto chamber = Cellar::at(GADGET);
    CHECK(!chamber->isVisible());
    CHECK(!chamber->useHit(Diggers::tarrow(0)));
    // build() laid plain dirt in this cell, so the mark for a gadget comes from setting up the map
    // with its placements.
    CHECK(Cellar::map()->getTileData().getResourcev(GADGET) == TILE_GADGET);
    game.digOut(GADGET);
    CHECK(chamber->currentState == Chamber::OPENING);
    CHECK(chamber->isVisible());
    game.steps(90);
    game.on(0);
    CHECK(chamber->currentState == Chamber::OPEN);
    CHECK(chamber->useHit(Diggers::tarrow(0)));
    game.steps(3);
    game.on(0);
    CHECK(chamber->currentState == Chamber::EMPTY);
    CHECK(!chamber->useHit(Diggers::tarrow(0)));
    REQUIRE(Cellar::finds("gadget").size() == 1);
    CHECK(Cellar::finds("gadget")[0]->isCarriedBy(Diggers::tarrow(0)));
}

TEST_CASE("when two players use a chamber at once, the first that the host hears gets the find") {
    Cellar game(2);
    game.digOut(GADGET);
    game.steps(90);
    int lines = 0;
    game[0].log.listen(
        [&](Log::Level, std::string_view line) { lines += line.find("net: dropped") != line.npos; }, true);
    game.on(1); // the host refuses a call for another machine's Tarrow
    // useHit() returns true because client 1 judges by its own copy of the chamber, which is open.
    // The host drops the call, which shows as one log line, and the chamber stays open for the
    // real attempts below.
    CHECK(Cellar::at(GADGET)->useHit(Diggers::tarrow(2)));
    game.steps(30);
    CHECK(lines == 1);
    for (size_t client : {1, 2}) {
        game.on(client);
        CHECK(Cellar::at(GADGET)->currentState == Chamber::OPEN);
        // Both clients act before a step is run, so neither knows of the other and both calls
        // return true. Which of them gets the find is settled on the host, and the checks below
        // want one drop with one carrier on all three machines.
        CHECK(Cellar::at(GADGET)->useHit(Diggers::tarrow(client)));
    }
    game.steps(30);
    for (size_t i = 0; i < 3; ++i) {
        game.on(i);
        CHECK(Cellar::at(GADGET)->currentState == Chamber::EMPTY);
        REQUIRE(Cellar::finds("gadget").size() == 1);
        CHECK(Cellar::finds("gadget")[0]->carrierCount() == 1);
    }
}

TEST_CASE("a nest gives its egg to one player only, and the egg isn't lost if that player leaves") {
    // This list replaces the default files of Cellar, which is why MEETING has to be in it too.
    // The egg borrows the scene of the gadget's drop and differs in its type, which is what
    // finds() compares.
    Files eggs = projectWith(
        "eggs",
        {{"content/drop/egg/Egg.yaml", "scene: content/drop/gadget/GadgetDrop\ntype: egg\n"}, MEETING});
    Cellar game(2, eggs);
    game.digTo(NEST);
    game.on(1); // the host refuses a call for another machine's Tarrow
    CHECK(Cellar::nest()->isRevealed());
    CHECK(Cellar::nest()->useHit(Diggers::tarrow(2)));
    game.steps(30);
    for (size_t client : {1, 2}) {
        game.on(client);
        CHECK(Cellar::nest()->useHit(Diggers::tarrow(client)));
    }
    // After 15 steps the host has taken the egg out of the nest, but it hasn't reached the player.
    // 60 steps later the drop is there, and the save changes to false.
    game.steps(15);
    game.on(0);
    CHECK(!Cellar::nest()->hasEgg);
    // the egg is still on its way to the player, so a save counts it as in the nest
    CHECK(Cellar::nest()->serialize().get("hasEgg") == Value(true));
    game.steps(60);
    for (size_t i = 0; i < 3; ++i) {
        game.on(i);
        CHECK(!Cellar::nest()->useHit(Diggers::tarrow(i)));
        REQUIRE(Cellar::finds("egg").size() == 1);
        CHECK(Cellar::finds("egg")[0]->carrierCount() == 1);
    }
    game.on(0);
    CHECK(Cellar::nest()->serialize().get("hasEgg") == Value(false));
    PackedByteStream data;
    Cellar::nest()->writeTo(data);

    // A second game stands for a machine that joins late. Its own nest has just been built, so
    // hasEgg can be false below only because readFrom() took it from the bytes.
    Cellar newcomer(0, eggs);
    newcomer.on(0);
    auto told = PackedByteStream::fromBytes(data.data);
    Cellar::nest()->readFrom(told);
    CHECK(!Cellar::nest()->hasEgg);

    // The player leaves while the egg is on its way: it then lies there for anybody.
    Cellar third(0, eggs);
    third.digTo(NEST);
    CHECK(Cellar::nest()->useHit(Diggers::tarrow(0)));
    third.steps(2);
    third.on(0);
    Tarrow* taker = Diggers::tarrow(0);
    // The Tarrow is taken off the register before it is freed, so that the register doesn't hand
    // out a dead pointer while the egg is still looking for its taker.
    Tarrows->unregisterTarrow(taker);
    taker->free();
    third.steps(60);
    third.on(0);
    REQUIRE(Cellar::finds("egg").size() == 1);
    CHECK(Cellar::finds("egg")[0]->carrierCount() == 0);
}

TEST_CASE("holiday chambers give a skin, a pet's egg and sand on all machines") {
    Cellar game(1);
    // Both machines need a loadout before the suit is used, because the skin is expected in two
    // places: on the Tarrow in the mine and on the loadout's Tarrow.
    for (size_t i : {0, 1}) {
        game.on(i);
        Level->loadout = Loadout::default_();
        Level->loadout->tarrows = {Loadout::createDefaultTarrow()};
        Level->loadout->tarrow()->playerId = "player1";
    }
    game.digOut(SUIT);
    game.digOut(PET);
    game.steps(90);
    game.on(0);
    CHECK(Cellar::at(SUIT)->useHit(Diggers::tarrow(0)));
    game.on(1);
    CHECK(Cellar::at(PET)->useHit(Diggers::tarrow(1)));
    game.steps(30);
    for (size_t i : {0, 1}) {
        game.on(i);
        for (Vec2i gift : {SUIT, PET}) CHECK(Cellar::at(gift)->currentState == Chamber::EMPTY);
        CHECK(Diggers::tarrow(0)->skinId == "skin3");
        CHECK(Level->loadout->tarrow()->skinId == "skin3");
        REQUIRE(Cellar::finds("egg").size() == 1);
        CHECK(Cellar::finds("egg")[0]->isCarriedBy(Diggers::tarrow(1)));
    }
    game.on(0);
    CHECK(GameWorld->newSkinsToUnlock == Ids{"skin3"});
    CHECK(as<Egg>(Cellar::finds("egg")[0])->forcePetId == "pet7");

    game.digOut(EYE);
    // The player stands two cells to the left of the chamber, at {1, 6}. The eye turns towards
    // him, so its x must end up smaller than that of the background.
    game.bring(0, EYE - Vec2i(2, 0));
    game.steps(5);
    for (size_t i : {0, 1}) {
        game.on(i);
        // the chamber with the eye has given its sand
        CHECK(!as<Drops>(Cellar::map()->dropSystem)->drops.empty());
        auto eye = Cellar::at(EYE);
        CHECK(eye->isVisible());
        CHECK(eye->child<Node2D>("Eye")->position().x < eye->child<Node2D>("Background")->position().x);
    }
}

TEST_CASE("a power core waits for its water") {
    Cellar game(1);
    game.digOut(CORE);
    // Being dug out isn't enough for this chamber: after 200 steps, more than twice what a gadget
    // chamber gets to open, it is still only revealed. The save is taken in this state, before the
    // grabber is told that its resource has come.
    game.steps(200);
    game.on(0);
    auto chamber = Cellar::at(CORE);
    CHECK(chamber->currentState == Chamber::REVEALED);
    Dict waiting = chamber->serialize();
    chamber->child<ResourceGrabber>("ResourceGrabber")->grabbedResource();
    game.steps(90);
    for (size_t i : {0, 1}) {
        game.on(i);
        CHECK(Cellar::at(CORE)->currentState == Chamber::OPEN);
        CHECK(Cellar::at(CORE)->serialize().get("spent") == Value(true));
    }
    game.on(0);
    // The old save says REVEALED, and "spent" is now added to it. A chamber loaded from this
    // combination must open by itself, since nobody calls grabbedResource() for it.
    waiting.set("spent", true); // a save from the moment in which the water was on its way
    auto loaded = Cellar::map()->addChamber({-10, 2}, waiting.get("meta.scenepath").text());
    REQUIRE(loaded);
    loaded->deserialize(waiting);
    game.steps(90);
    CHECK(loaded->currentState == Chamber::OPEN);
}

TEST_CASE("the relic stays shut until it is dug out, both its switches are used and a Tarrow is near") {
    Cellar game(1);
    // Both players wait at the entry while the relic is dug out. Player 0 then goes to it, which
    // leaves the switches as the one condition that is still missing.
    game.bring(0, {0, 0});
    game.bring(1, {0, 0});
    game.digOut(RELIC);
    game.bring(0, RELIC);
    game.on(0);
    Dict ids = GameWorld->getChamberIds(); // as the host sends them to a client that joins
    game.on(1);
    GameWorld->setChamberIds(ids);
    // Compares the state on both machines and leaves the host current. The loop below relies on
    // that when it uses a lever with the host's Tarrow right after a call.
    auto is = [&](Vec2i coord, Chamber::State state) {
        for (size_t i : {0, 1}) {
            game.on(i);
            CHECK(Cellar::at(coord)->currentState == state);
        }
        game.on(0);
    };
    is(RELIC, Chamber::REVEALED);
    for (Vec2i lever : LEVERS) {
        // The wait runs once with no lever used and once with one used. It is as long as the 60 *
        // 4 = 240 steps after the second lever, so a relic that opened too early would be noticed.
        game.steps(240);
        is(RELIC, Chamber::REVEALED);
        game.digOut(lever);
        game.steps(30); // the door is still moving, but the chamber counts as open
        is(lever, Chamber::OPEN);
        CHECK(Cellar::at(lever)->useHit(Diggers::tarrow(0)));
    }
    game.steps(60 * 4);
    for (size_t i : {0, 1}) {
        game.on(i);
        CHECK(Cellar::litCables() == std::pair(2, 2));
    }
    is(RELIC, Chamber::OPEN);
    for (size_t i : {1, 0}) {
        game.on(i);
        for (Vec2i chamber : {LEVERS[0], LEVERS[1], RELIC})
            CHECK(Cellar::at(chamber)->child<LightLineOfSight>()->isLightActive());
    }

    // A client that joins now finds everything as it is.
    game.on(0);
    PackedByteStream data;
    Cellar::at(RELIC)->child<StateSynchronizer>()->getInitialData(0, data);
    Cellar newcomer;
    newcomer.on(0);
    auto late = Cellar::at(RELIC)->child<StateSynchronizer>();
    // One byte is missing at the end. The data must be refused as a whole, so the chamber stays
    // hidden and can still take the complete data afterwards.
    auto cut = PackedByteStream::fromBytes({data.data.begin(), data.data.end() - 1});
    late->setInitialData(cut);
    CHECK(Cellar::at(RELIC)->currentState == Chamber::HIDDEN);
    auto whole = PackedByteStream::fromBytes(data.data);
    late->setInitialData(whole);
    CHECK(Cellar::at(RELIC)->currentState == Chamber::OPEN);
    // Nobody dug in the newcomer's mine, so this cell is empty because the state that was read
    // also opens the chamber's cells.
    CHECK(Cellar::map()->isTileEmpty(RELIC + Vec2i(1, 1)));

    // The newcomer's machine was current until here, and the static helpers of Cellar work on
    // whichever machine is current, also across two games.
    game.on(0);
    CHECK(Cellar::at(RELIC)->useHit(Diggers::tarrow(0)));
    game.steps(30);
    is(RELIC, Chamber::EMPTY);
    CHECK(Data->flag("map.relictaken"));
    REQUIRE(Cellar::finds("relic").size() == 1);
    CHECK(Cellar::finds("relic")[0]->isCarriedBy(Diggers::tarrow(0)));
    for (size_t i : {0, 1}) {
        game.on(i);
        for (Vec2i lever : LEVERS)
            CHECK(Cellar::at(lever)->child<AnimatedSprite>("Sprite")->animation() == "deactivated");
        for (Vec2i chamber : {LEVERS[0], LEVERS[1], RELIC})
            CHECK_FALSE(Cellar::at(chamber)->child<LightLineOfSight>()->isLightActive());
        CHECK(Cellar::litCables() == std::pair(0, 2));
    }
}

TEST_CASE("a cable behind a cave has no loose ends inside it") {
    Cellar game;
    game.on(0);
    auto isInNest = [](Vec2 place) {
        Vec2i cell = Cellar::map()->getTileCoord(place) - NEST;
        return cell.x >= 0 && cell.x < 2 && cell.y >= 0 && cell.y < 2;
    };
    for (int i = 0; i < 20; ++i) {
        auto cable = makeScene<CablePath>("content/map/chamber/relicswitch/NewCable/CablePath");
        // The ends are (1, 12) and (13, 13), so a straight line between them would run through the
        // nest. They must be set before the cable is added, because its lines are there right
        // afterwards.
        cable->startPoint = Cellar::map()->getTilePos(NEST - Vec2i(8, 0));
        cable->endPoint = Cellar::map()->getTilePos(NEST + Vec2i(4, 1));
        Cellar::map()->addToBackground(cable);
        CHECK(cable->lines().size() > 4);
        // A dash is tested by its first and last point. It may pass behind the cave as long as it
        // neither begins nor ends in one of the four cells.
        for (auto& dash : cable->lines())
            CHECK_FALSE((isInNest(dash->points.front()) || isInNest(dash->points.back())));
    }
}

TEST_CASE("wrong data about a chamber leaves all other chambers as they are") {
    Cellar game;
    game.on(0);
    std::vector<std::string> lines;
    game[0].log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    // Wants exactly one new line in the log and then clears the list, so each mistake is matched
    // with its own message. Refused bytes for a chamber add no line, or the check after init()
    // would find two.
    auto tells = [&](const char* what) {
        CAPTURE(what);
        REQUIRE(lines.size() == 1);
        CHECK(lines[0].find(what) != std::string::npos);
        lines.clear();
    };
    CHECK(!Cellar::map()->addChamber({0, 2}, "content/map/Map"));
    tells("no chamber: content/map/Map");
    auto cut = PackedByteStream::fromBytes({3, 0, 5, 0});
    Cellar::at(GADGET)->child<StateSynchronizer>()->setInitialData(cut);
    CHECK(Cellar::at(GADGET)->currentState == Chamber::HIDDEN);

    Map* map = Cellar::map();
    map->chamberPlacements["throne"] = {{3, 3}};
    map->init();
    tells("Could not find scene for chamber throne");
    // at() fails the test if a chamber is missing, so these calls are the check: the unknown name
    // didn't keep init() from placing the others.
    Cellar::at(GADGET), Cellar::at(RELIC), Cellar::at(CORE);
}

TEST_CASE("a mine that is saved and loaded holds the same chambers in the same states") {
    Cellar game;
    // Puts chambers in different states before the save: the core waits for water, one lever has
    // been used, the gadget is open but not taken, and others are still hidden.
    game.digOut(CORE);
    game.digOut(LEVERS[0]);
    game.steps(90);
    CHECK(Cellar::at(LEVERS[0])->useHit(Diggers::tarrow(0)));
    game.steps(60);
    game.digOut(GADGET);
    game.steps(90);

    auto chambers = [] {
        std::map<std::string, Dict> all;
        tree().each<Chamber>("chamber", [&](Chamber& each) { all[each.name()] = each.serialize(); });
        return all;
    };
    Map* map = Cellar::map();
    MapData grid = map->getTileData();
    Dict mine = map->serialize();
    auto saved = chambers();
    CHECK(saved.size() == 8);

    // The cells go in before the rest of the map's data. The map's own save holds no chambers, so
    // none are left after deserialize(), and each is then added from its own record by scene path
    // and coord.
    map->setTileData(grid);
    map->deserialize(mine);
    CHECK(chambers().empty());
    for (auto& [name, data] : saved) {
        auto chamber =
            map->addChamber(Vec2i(Utils::parseVector(data.get("coord"))), data.get("meta.scenepath").text());
        REQUIRE(chamber);
        chamber->deserialize(data);
    }
    // Called once all chambers are back and have their data. The comparison below goes by node
    // name, so the loaded chambers must also have got their old names.
    GameWorld->savegameLoaded();
    game.steps(60);
    CHECK(chambers() == saved);
    CHECK(map->serialize() == mine);
    CHECK(Cellar::at<RelicSwitchChamber>(LEVERS[0])->isCarriedOut());
    CHECK(!Cellar::at<RelicSwitchChamber>(LEVERS[1])->isCarriedOut());
}
