// No upgrade for digging may make a Tarrow slower.
#include "tests/tarrow/Pit.h"

namespace {
void buy(const std::string& id) {
    auto record = Data->find(Data->upgrades, id);
    REQUIRE(record);
    for (auto& change : record->propertychanges) change.instanced("player1").apply();
}

// The number of tiles that the Tarrow digs to its right in `seconds`.
double dug(const std::string& kind, double seconds, const std::vector<std::string>& bought) {
    Game game;
    makeServices(game);
    std::string rock(60, '3');
    auto trial = dig({rock, "T" + rock.substr(1), rock}, kind);
    auto tarrow = trial->join("player1", 1, trial->firstPlace());
    game.steps(2);
    for (auto& id : bought) buy(id);
    const std::string strength = "player1.tarrow1.drillstrength";
    Data->apply(strength, Data->real(strength) / 8); // as if the rock were eight times as hard
    double from = tarrow->position().x;
    tarrow->moveDirectionInput = {1, 0};
    game.seconds(seconds);
    return (tarrow->position().x - from) / 24;
}
} // namespace

TEST_CASE("each better drill and each better hand digs faster") {
    struct Way {
        std::string tarrow, upgrades;
        int steps;
        double seconds;
    };
    for (auto& [tarrow, upgrades, steps, seconds] :
         {Way{"tarrow1", "drill", 4, 8}, {"tarrow2", "tarrow2drill", 3, 20}}) {
        std::vector<std::string> bought;
        double before = dug(tarrow, seconds, bought);
        for (int step = 1; step <= steps; ++step) {
            bought.push_back(upgrades + std::to_string(step));
            double now = dug(tarrow, seconds, bought);
            CHECK_MESSAGE(now > before * 1.1, bought.back());
            before = now;
        }
    }
}
