// The artillery on several machines: the player in the seat aims it, and the host counts the hits.
#include "systems/network/Synchronizer.h"
#include "tests/artillery/Range.h"

namespace {
Artillery* turret() { return as<Artillery>(Base::kolv()->getWeapons().at(0)); }

// A client that uses the weapon, and monsters at the same places on both machines.
struct Shooting : Crew {
    // The index is the machine: 0 is the host, 1 the client.
    std::vector<Prey*> prey;
    Shooting(Vec2 place, double radius, Weather weather = {}) : Crew(1, "kolv3") {
        road->weather = weather;
        for (size_t machine : {0, 1}) {
            // This has to come first, as tree(), put() and Level then refer to the chosen machine.
            on(machine);
            tree().root()->add(makeScene("content/worlds/Ground"));
            prey.push_back(put(place, radius));
            Level->monstersByTeamId["team1"] = prey.back();
        }
        sitDown(1);
        // Waits until the host's answer has seated the client, but at most 60 * 6 = 360 steps, or
        // six seconds.
        for (int patience = 60; patience > 0 && seated(1) != "player2"; --patience)
            steps(6); // time for packets on a bad line
        tap(1, "kolv_battle");
        seconds(1);
    }
};
} // namespace

TEST_CASE("a client's turret looks the same on the host, and its hits count once") {
    Shooting crew({60, -300}, 80);
    auto& prey = crew.prey;
    crew[1].press("ui_right");
    crew.steps(12);
    crew[1].release("ui_right");
    crew.seconds(0.5);
    double angle = turret()->joint->rotation();
    // Makes sure that the turret has turned at all. Otherwise the comparison with the host would
    // also hold for two turrets that never moved.
    CHECK(angle > 0.05);
    crew.on(0);
    CHECK(turret()->started);
    CHECK(turret()->joint->rotation() == doctest::Approx(angle).epsilon(0.01));

    crew[1].press("kolv3_special");
    crew.seconds(1);
    crew[1].release("kolv3_special");
    crew.seconds(2);
    // Without this, the next two checks would also pass if neither machine had counted a hit.
    CHECK(prey[1]->hits >= 5);
    CHECK(prey[0]->hits == prey[1]->hits);
    CHECK(prey[0]->hurt == doctest::Approx(prey[1]->hurt));
}

TEST_CASE("over a bad line a client's hits count once each, too") {
    // A tenth of the packets gets lost, and the fixed seed makes the losses repeatable.
    Shooting crew({0, -300}, 120, {.delay = 0.1, .jitter = 0.02, .loss = 0.1, .seed = 5});
    crew[1].press("kolv3_special");
    // The long burst gives more than 100 hits, so that losses are bound to strike while hits are
    // being counted.
    crew.seconds(40);
    crew[1].release("kolv3_special");
    crew.seconds(2);
    CHECK(crew.prey[1]->hits > 100);
    CHECK(crew.prey[0]->hits == crew.prey[1]->hits);
    CHECK(crew.prey[0]->hurt == doctest::Approx(crew.prey[1]->hurt));
}

TEST_CASE("a client's rockets hurt what they hit on its own machine, also if they miss on the host") {
    Shooting crew({0, -300}, 80);
    crew.on(0);
    // Only the host's monster is moved away, so whatever damage it takes must come from the
    // client's hits.
    crew.prey[0]->setPosition({0, 3000});
    Base::set(".artillery.machinegunhoming", true);
    // Gives the setting, which was changed on the host, time to reach the client before it fires.
    crew.seconds(0.2);
    crew[1].press("kolv3_special");
    crew.seconds(1);
    crew[1].release("kolv3_special");
    crew.seconds(2);
    CHECK(crew.prey[1]->hurt > 0);
    CHECK(crew.prey[0]->hurt == doctest::Approx(crew.prey[1]->hurt));
}

TEST_CASE("a client's grenade still counts if it lands after the client has left the turret") {
    Shooting crew({0, 3000}, 400); // the monster is out of the grenade's way at first
    crew[1].press("kolv3_fire");
    crew.steps(6);
    crew[1].release("kolv3_fire");
    crew.steps(10);
    crew.tap(1, "ui_cancel");
    // By now the client has left the turret and its grenade is still in the air. The wide monsters
    // are moved to the middle on both machines, where it will come down.
    for (size_t machine : {0, 1}) crew.on(machine), crew.prey[machine]->setPosition({});
    crew.seconds(5);
    CHECK(crew.prey[1]->hits > 0);
    CHECK(crew.prey[0]->hits == crew.prey[1]->hits);
}

TEST_CASE("a player who joins late sees the turret raised, with the same id") {
    Crew crew(0, "kolv3");
    crew.sitDown(0);
    crew.tap(0, "kolv_battle");
    crew.seconds(1);
    // These hold what a newcomer is sent: one stream for the station, one for its weapons.
    PackedByteStream station, weapons;
    Crew::station()->child<Synchronizer>("Synchronizer")->getInitialData(2, station);
    Crew::station()->child<Synchronizer>("WeaponSynchronizer")->getInitialData(2, weapons);
    // Kept as a number, since turret() finds a different weapon once the second session has begun.
    int64_t uid = turret()->UID;

    Crew newcomer(1, "kolv3"); // a new session, whose client plays the one who joins
    newcomer.on(1);
    // Shows that no weapon here has this id yet, so the match further down can only come from the
    // data.
    for (auto old : Base::kolv()->getWeapons()) CHECK(old->UID != uid);
    auto seats = PackedByteStream::fromBytes(station.data), state = PackedByteStream::fromBytes(weapons.data);
    Crew::station()->child<Synchronizer>("Synchronizer")->setInitialData(seats);
    Crew::station()->child<Synchronizer>("WeaponSynchronizer")->setInitialData(state);
    auto found = Base::kolv()->getWeapons().back();
    CHECK(found->UID == uid);
    CHECK(found->started);
    newcomer.seconds(0.6);
    newcomer.on(1);
    CHECK(found->child<Node2D>("Ball")->position().y == doctest::Approx(-18));
    CHECK(newcomer.seated(1) == "player1");
}

TEST_CASE("a turret ignores a state of the wrong size") {
    Range range;
    range.raise();
    CHECK(range.turret->getDeltaData().size() == 24);
    int lines = 0;
    range[0].log.listen([&](Log::Level, std::string_view) { ++lines; });
    // One byte short of the 24 that a state has. The bytes are all 1, so if they were read as a
    // state, the value checked below would not stay 0.
    range.turret->setDeltaData(Bytes(23, 1));
    CHECK(lines == 1);
    CHECK(range.turret->gunPressedValue == 0);
}
