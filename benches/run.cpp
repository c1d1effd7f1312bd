#include "benches/Bench.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "systems/data/Data.h"

namespace {
// A purchase in a run of eight players, with that many records in the data files, ten to a chain.
double purchase(int records) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    auto id = [](int i) { return "tool" + std::to_string(i); };
    for (int i = 0; i < records; ++i) {
        auto record = std::make_shared<Upgrade>();
        record->id = id(i);
        record->tier = 1 + i % 10;
        record->predecessors = {i % 10 ? id(i - 1) : "kolv1"};
        record->limit = {i / 10 % 3 ? "hostile" : "mining"};
        record->cost = {{"iron", 2}, {"water", 1}};
        record->propertychanges = {PropertyChange("tool.strength+=2"), PropertyChange("tool.speed*=1.1/h")};
        Data->upgrades.set(record->id, record);
    }
    GameWorld->prepareCleanData();
    GameWorld->upgradeLimits = {"team1.hostile"};
    GameWorld->boughtUpgrades = {"team1.kolv1"};
    for (int i = 1; i <= 8; ++i) {
        auto tarrow = program.root()->add(make<Tarrow>());
        tarrow->playerId = "player" + std::to_string(i);
        tarrow->teamId = "team1";
        Tarrows->registerTarrow(tarrow);
        GameWorld->upgradeLimits.push_back(tarrow->playerId + ".mining");
        GameWorld->boughtUpgrades.push_back(tarrow->playerId + ".kolv1");
        GameWorld->updateAvailableUpgrades(tarrow->playerId);
    }
    GameWorld->updateAvailableUpgrades("team1");
    Data->apply("team1.inventory.iron", 1'000'000);
    Data->apply("team1.inventory.water", 1'000'000);
    Ids offered;
    for (auto [key, record] : GameWorld->upgrades)
        if (key.starts_with("team1.tool")) offered.push_back(key);
    return milliseconds(
        [&, next = size_t(0)]() mutable { GameWorld->buyUpgrade(offered.at(next++), "team1", "player1"); });
}
} // namespace

BENCH(run) {
    double small = purchase(300), large = purchase(600);
    atMost("a purchase with 300 records and eight players", small, "ms", 2);
    atMost("twice the records take", large / small, "times as long", 2.5);
}
