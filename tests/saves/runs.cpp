// A run is left, and somebody goes on with it.
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/pause/PauseMenu.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "gui/savefallback/SaveFallbackPopup.h"
#include "stages/level/LevelStage.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "tests/level/Night.h"
#include "tests/title/Player.h"

namespace {
constexpr const char* NEWEST = "singleplayer/savegame_0.json";

Dict savedRun(const Folder& folder, const std::string& path = NEWEST) {
    return fromJson(readSealed(folder, path, "").text).dict();
}
// Where two saves differ; clocks may have gone on for a moment.
void compare(const Value& a, const Value& b, const std::string& path, Ids& different) {
    constexpr double MOMENT = 0.5;
    auto open = [](const Value& value) {
        bool isTable = value.isText() && (value.text().starts_with('{') || value.text().starts_with('('));
        return isTable ? fromText(value.text()).value_or(value) : value;
    };
    constexpr double SWAY = 2; // pixels, of what hangs on a line
    Value one = open(a), other = open(b);
    if (one.isDict() && other.isDict()) {
        for (auto& [key, value] : one.dict())
            compare(value, other.dict().get(key), path + "/" + toPlain(key), different);
        for (auto& [key, value] : other.dict())
            if (!one.dict().has(key)) different.push_back(path + "/" + toPlain(key) + " is new");
    } else if (one.isList() && other.isList()) {
        List first = one.list(), second = other.list();
        for (size_t i = 0; i < std::min(first.size(), second.size()); ++i)
            compare(first[i], second[i], path + "/" + std::to_string(i), different);
        if (first.size() != second.size())
            different.push_back(path + formatted(": %s entries -> %s, last ", first.size(), second.size()) +
                                toText((first.size() > second.size() ? first : second)->back()));
    }
    else if (one.kind() == Value::Kind::Vec2 && other.kind() == Value::Kind::Vec2) {
        if (one.vec2().distanceTo(other.vec2()) > SWAY)
            different.push_back(path + toText(one) + toText(other));
    } else if (one.isNumber() && other.isNumber() ? std::abs(one.real() - other.real()) > MOMENT
                                                  : one != other)
        different.push_back(path + ": " + toText(one).substr(0, 200) + " -> " + toText(other).substr(0, 200));
}

struct Miner : Player {
    using Player::Player;
    explicit Miner(const TemporaryFolder& folder) : Player(folder) { toTitle(); }
    void begin() {
        tapAll({"ui_accept", "ui_accept"});
        REQUIRE(reachLevel());
        seconds(4);
    }
    Tarrow* tarrow() { return Tarrows->first(); }
    // Digs a way, cracks a tile, buys something, and has ore on the line.
    void work() {
        Map* map = Level->map;
        for (int y = 0; y < 4; ++y)
            if (Tile* tile = map->getTile({0, y})) tile->hit({0, 1}, 1e6, "team1", "tarrow1"), steps(20);
        for (auto& [cell, resource] : std::unordered_map(map->getVisibleTileCoords()))
            if (Tile* tile = map->getTile(cell); tile && resource >= 0 && tile->health > 2) {
                tile->hit({1, 0}, 1, "team1", "tarrow1");
                break;
            }
        Data->apply("team1.inventory.iron", 30);
        GameWorld->buyUpgrade("player1.drill1", "team1", "player1");
        steps(30);
        tarrow()->teleport(map->getTilePos({0, 2}));
        for (int i = 0; i < 2; ++i) {
            auto drop = Level->drops->network_spawn({.type = "iron", .position = map->getTilePos({0, 2})});
            steps(5);
            if (i == 0) tarrow()->attachCarry(drop);
        }
        seconds(2);
    }
    void leave() { // by the pause menu
        tap("escape");
        seconds(1);
        PauseMenu* menu = nullptr;
        tree().each<PauseMenu>("pauseMenu", [&](auto& open) { menu = &open; });
        REQUIRE(menu);
        for (int press = 0; press < 2; ++press)
            menu->descendant<Button>("ButtonBackToTitle")->press(), steps(2);
        seconds(5);
        REQUIRE(StageManager->isInTitle());
    }
    bool goOn(double within = 2) {
        CHECK(focus() == "ContinueButton");
        tap("ui_accept");
        for (int left = int(within / STEP); left > 0; --left) {
            steps(1);
            auto stage = as<LevelStage>(Level->stage);
            if (stage && stage->tarrowInputStarted && !StageManager->isSwitchingStage() &&
                !SaveGame->currentLoadingSavegame)
                return true;
        }
        return false;
    }
};
} // namespace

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
    SaveGame->saveRollingSavegame(true);
    Dict after = savedRun(files);
    Ids different;
    compare(before, after, "", different);
    for (auto& line : different)
        if (line.find("team1.saves") == line.npos && line.find("team1.loads") == line.npos) FAIL_CHECK(line);
    CHECK(after.get("RunStats").dict().get("team1.loads") == 1);
    CHECK(miner.tarrow()->position().distanceTo(place) < 5);
    CHECK(miner.tarrow()->carriedCarryables.size() == 1);
    CHECK(holds(GameWorld->boughtUpgrades, "player1.drill1"));
    miner.seconds(5);
}
