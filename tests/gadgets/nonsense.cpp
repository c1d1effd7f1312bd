// Calls about gadgets that make no sense, or are not their sender's to make.
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/droneyard/DroneYard.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Net.h"
#include "tests/gadgets/Found.h"

TEST_CASE("nonsense about a gadget costs a line in the log, changes nothing, and the next good call works") {
    Found mill("converter", 1);
    Base::set(".inventory.water", 5);
    GameWorld->addUpgrade("droneyard", "team1");
    mill.on(1), GameWorld->addUpgrade("droneyard", "team1");
    mill.seconds(1);
    auto yard = [&](size_t machine) { return mill.at<DroneYard>(machine)->child<DroneDispatcher>(); };
    auto state = [&](size_t machine) {
        Dict told{{"converter", mill.at<Converter>(machine)->serialize()},
                  {"drones", mill.at<DroneYard>(machine)->serialize()}};
        told.set("water", Base::get(".inventory.water"));
        return told;
    };
    std::vector<std::string> lines;
    for (size_t machine : {0, 1})
        mill[machine].log.listen([&](Log::Level, std::string_view line) {
            if (line.find("dropped") != line.npos) lines.emplace_back(line);
        });

    PackedByteStream whole;
    mill.at<Converter>(0)->writeTo(whole);
    Bytes cut(whole.data.begin(), whole.data.end() - 3);
    const int trade = int(ConversionType::WATER_TO_IRON);
    struct {
        const char* what;
        size_t sender;
        std::function<Node*()> to;
        const char* operation;
        std::vector<Value> arguments;
    } cases[] = {
        {"a press for somebody else",
         1,
         [&] { return mill.at<Converter>(1)->child("Synchronizer"); },
         "request_use",
         {"player1", trade}},
        {"trade 9",
         1,
         [&] { return mill.at<Converter>(1)->child("Synchronizer"); },
         "request_use",
         {"player2", 9}},
        {"an unknown drone", 1, [&] { return yard(1); }, "killDrone", {7}},
        {"a cut state",
         0,
         [&] { return mill.at<Converter>(0)->child("Synchronizer"); },
         "_remote_set_full_sync_data",
         {5, cut}},
        {"a cut errand", 0, [&] { return yard(0); }, "told", {Bytes{1, 2, 3}}},
    };
    for (auto& test : cases) {
        CAPTURE(test.what);
        mill.seconds(1.1); // the log takes a few lines a second
        std::array before{state(0), state(1)};
        lines.clear();
        Node* node = test.to();
        Call(node, test.operation, test.arguments).toAll();
        mill.steps(3);
        CHECK(lines.size() == 1);
        for (size_t machine : {0, 1}) CHECK(state(machine) == before[machine]);
    }
    mill.on(1), Base::set(".converter.watertoiron", 200); // a price of one's own
    mill.at<Converter>(1)->use(Crew::tarrow(1), trade);
    mill.steps(5);
    CHECK(mill.at<Converter>(0)->state == Converter::State::PROCESSING);
    CHECK(mill.at<Converter>(1)->state == Converter::State::PROCESSING);
    CHECK(mill.at<Converter>(0)->serialize().get("producedAmount") == 4);
    CHECK(Base::get(".inventory.water") == 4);
}
