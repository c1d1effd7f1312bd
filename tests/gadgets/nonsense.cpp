// Calls about gadgets that make no sense, or that their sender may not make.
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/drillbot/DrillbotStation.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/droneyard/DroneYard.h"
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/gadgets/stunlaser/StunLaser.h"
#include "content/gadgets/suitblaster/SuitBlaster.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Net.h"
#include "tests/gadgets/Found.h"
#include "tests/hunt/Hunt.h"

namespace {
// Sends calls with a wrong player, wrong values or broken bytes between a host and a client, and
// checks that nothing but a line in the log comes of them. A test describes its calls in a table
// of Blunders and passes commit a function that reads the state of a machine. commit goes through
// the table one call at a time. After the table, the tests use the gadget properly, to show that
// it still works. The last test has no table: there the host refuses an ordinary press, and the
// same press must succeed later.
struct Blunder {
    const char* what;
    std::function<Node*()> to; // the target, found on the machine that sends the call
    const char* operation;
    std::vector<Value> arguments;
};
// Sends each call. It must be logged in one line, and must not change the `state` of either machine.
void commit(auto& mill, const std::vector<Blunder>& blunders, const std::function<Dict(size_t)>& state) {
    // The listeners can still be called after this function has returned, so they share ownership
    // of the counter. It counts for both machines together, so exactly one of them may log the
    // call.
    auto lines = std::make_shared<int>();
    for (size_t machine : {0, 1})
        mill[machine].log.listen(
            [lines](Log::Level, std::string_view line) { *lines += line.find("dropped") != line.npos; });
    for (auto& blunder : blunders) {
        CAPTURE(blunder.what);
        mill.seconds(1.1); // the log accepts only a few such lines a second
        // The state is read after the pause, so whatever changes during the pause isn't blamed on
        // the call.
        std::array before{state(0), state(1)};
        *lines = 0;
        // Must come after both states have been read: finding the target selects the machine that
        // sends the call.
        Node* node = blunder.to();
        // The call is built by hand and so goes around whatever the gadget's own methods would
        // check or fill in.
        Call(node, blunder.operation, blunder.arguments).toAll();
        mill.steps(3);
        CHECK(*lines == 1);
        for (size_t machine : {0, 1}) CHECK(state(machine) == before[machine]);
    }
}
// Returns the written form without its last three bytes, so reading goes well until near the end.
// The object must write at least three bytes.
Bytes cutShort(const Saveable& thing) {
    PackedByteStream whole;
    thing.writeTo(whole);
    return {whole.data.begin(), whole.data.end() - 3};
}
} // namespace

TEST_CASE("an invalid call about a gadget is logged and changes nothing, and the next valid one works") {
    Found mill("converter", 1);
    Base::set(".inventory.water", 5);
    GameWorld->addUpgrade("droneyard", "team1");
    // addUpgrade works on the selected machine, so the client needs its own call.
    mill.on(1), GameWorld->addUpgrade("droneyard", "team1");
    mill.seconds(1);
    auto synchronizer = [&](size_t machine) { return mill.at<Converter>(machine)->child("Synchronizer"); };
    auto yard = [&](size_t machine) { return mill.at<DroneYard>(machine)->child<DroneDispatcher>(); };
    // Includes the water, because a refused trade must not cost anything either.
    auto state = [&](size_t machine) {
        Dict told{{"converter", mill.at<Converter>(machine)->serialize()},
                  {"drones", mill.at<DroneYard>(machine)->serialize()}};
        told.set("water", Base::get(".inventory.water"));
        return told;
    };
    const int trade = int(ConversionType::WATER_TO_IRON);
    Bytes cut = cutShort(*mill.at<Converter>(0));
    // Targets on machine 1 are calls from the client, which plays player2; targets on machine 0
    // are calls from the host, which the client has to withstand.
    commit(mill,
           {{"a press for somebody else", [&] { return synchronizer(1); }, "request_use", {"player1", trade}},
            {"trade 9", [&] { return synchronizer(1); }, "request_use", {"player2", 9}},
            {"an unknown drone", [&] { return yard(1); }, "killDrone", {7}},
            {"a cut state", [&] { return synchronizer(0); }, "_remote_set_full_sync_data", {5, cut}},
            {"a cut errand", [&] { return yard(0); }, "told", {Bytes{1, 2, 3}}}},
           state);
    mill.on(1), Base::set(".converter.watertoiron", 200); // a price that the client has changed itself
    mill.at<Converter>(1)->use(Crew::tarrow(1), trade);
    mill.steps(5);
    CHECK(mill.at<Converter>(0)->state == Converter::State::PROCESSING);
    CHECK(mill.at<Converter>(1)->state == Converter::State::PROCESSING);
    // The water goes from 5 to 4, so the trade has cost 1. The host's price counts, and the 200 on
    // the client has no effect.
    CHECK(mill.at<Converter>(0)->serialize().get("producedAmount") == 4);
    CHECK(Base::get(".inventory.water") == 4);
}

TEST_CASE("the drillbots' hangar ignores invalid calls, and gives nothing more once it is empty") {
    Found hangar("drillbot", 1);
    auto synchronizer = [&](size_t machine) {
        return hangar.at<DrillbotStation>(machine)->child<StateSynchronizer>();
    };
    // Selects the machine before it counts the robots in its tree.
    auto robots = [&](size_t machine) { return hangar.on(machine), tree().group("team1-drillbots").size(); };
    auto state = [&](size_t machine) {
        Dict told = hangar.at<DrillbotStation>(machine)->serialize();
        // A new robot would be a change too, so the number of robots is part of the state.
        told.set("robots", int(robots(machine)));
        return told;
    };
    Bytes cut = cutShort(*hangar.at<DrillbotStation>(0));
    // The first two calls go from the client to the host, the third from the host to the client.
    commit(hangar,
           {{"a press for somebody else", [&] { return synchronizer(1); }, "request_use", {"player1", 0}},
            {"a second use", [&] { return synchronizer(1); }, "request_use", {"player2", 1}},
            {"a cut state", [&] { return synchronizer(0); }, "_remote_set_full_sync_data", {5, cut}}},
           state);
    int late = 0;
    hangar[0].log.listen(
        [&](Log::Level, std::string_view line) { late += line.find("too late") != line.npos; });
    for (int press : {1, 2}) { // the second press comes too late
        // This goes through the client's own synchronizer and for its own player, so the press
        // itself is valid both times.
        synchronizer(1)->request("player2", 0);
        hangar.seconds(1);
        CAPTURE(press);
        // No line about lateness after the first press, one after the second.
        CHECK(late == press - 1);
        // The second press must not bring another robot, on either machine.
        for (size_t machine : {0, 1}) CHECK(robots(machine) == 1);
    }
}

TEST_CASE("no player can use another player's suit gadgets, and invalid gadget states change nothing") {
    Hunt hunt(1);
    for (size_t machine : {0, 1}) {
        hunt[machine];
        for (auto id : {"player1.suitblaster", "player1.tarrowonewayteleporter", "missile", "stunlaser"})
            GameWorld->addUpgrade(id, "team1");
    }
    hunt.seconds(1);
    auto tarrow = [] { return Tarrows->getTarrow("player1"); };
    // Selects the client and takes the gadget of player1 there, who belongs to the host. A call to
    // it is therefore made for somebody else.
    auto blaster = [&] { return hunt[1], tarrow()->child<SuitBlaster>(); };
    auto wayBack = [&] { return hunt[1], tarrow()->child<OneWayTeleporter>(); };
    auto lamp = [&](size_t machine) {
        return hunt[machine], Level->getKolv("team1")->descendant<StunLaser>("StunLaser*");
    };
    auto launcher = [&] {
        return hunt[0], Level->getKolv("team1")->descendant<RocketLauncher>("RocketLauncher*");
    };
    auto state = [&](size_t machine) {
        // The elements of a braced list are evaluated from left to right, so lamp(machine) has
        // selected the machine before tarrow() and the loop below read from it.
        Dict told{{"lamp", lamp(machine)->serialize()}, {"disabled", tarrow()->disabled}};
        // The default of -1 keeps a value that isn't set apart from one that is 0.
        for (auto key : {".suitblaster.charge", ".tarrow.onewayteleportercooldown"})
            told.set(key, Data->ofOr("player1", key, -1));
        return told;
    };
    Bytes cut = cutShort(*lamp(0));
    // The first three calls come from the client. The last two come from the host, with a monster
    // that isn't there and a state that ends too early.
    commit(hunt,
           {{"a blast for somebody else", blaster, "serverExecuteSpecial1", {}},
            {"a way back for somebody else", wayBack, "serverExecuteSpecial2", {}},
            {"an abort for somebody else", wayBack, "serverAbort", {}},
            {"an unknown monster", launcher, "setRocketTarget", {7, 77}},
            {"a cut state",
             [&] { return lamp(0)->child("Synchronizer"); },
             "_remote_set_full_sync_data",
             {5, cut}}},
           state);
    hunt[0];
    tarrow()->teleport({0, 100});
    hunt.seconds(0.3);
    hunt[0].tap("tarrow_gadget1");
    hunt.seconds(0.3);
    hunt[0];
    // The owner's own press has used up the charge, so the refused calls haven't blocked the
    // gadget.
    CHECK(Data->real("player1.suitblaster.charge") < 0.1);
}

TEST_CASE("a player can press again after the host has refused a press") {
    Found mill("converter", 1);
    Base::set(".inventory.water", 5);
    const int trade = int(ConversionType::WATER_TO_IRON);
    mill.on(0);
    // Changes only the host's copy of the player, and exchange hands back the real number, which
    // has to be restored before the second press.
    int peer = std::exchange(Crew::tarrow(1)->peerId, HOST); // the host takes the player for one of its own
    mill.at<Converter>(1)->use(Crew::tarrow(1), trade);
    mill.steps(5);
    // This press was refused, and the client must not go on waiting for it: the same call has to
    // work below.
    CHECK(mill.at<Converter>(0)->state != Converter::State::PROCESSING);
    mill.on(0);
    Crew::tarrow(1)->peerId = peer;
    mill.at<Converter>(1)->use(Crew::tarrow(1), trade);
    mill.steps(5);
    CHECK(mill.at<Converter>(0)->state == Converter::State::PROCESSING);
}
