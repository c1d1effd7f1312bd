// Calls from the host that come at the wrong moment must not crash a guest's program.
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "stages/loadout/RoomStage.h"
#include "tests/Trip.h"

TEST_CASE("a guest that is leaving the hall stays connected when the host refuses its device") {
    Session session(1, {}, Files::besideProgram("kolv-tests")); // with the real hall
    session.seconds(4);
    session[1];
    REQUIRE(as<RoomStage>(StageManager->currentStage.get()));
    StageManager->startStage("stages/client/loading");
    session.steps(6);
    int guest = session.id(1);
    session[0];
    Call(StageManager->currentStage.get(), "rejectNewDevice", {0})
        .to(guest); // the guest has already left the hall
    session.steps(6);
    session[1];
    CHECK(net().status() == Net::Status::Connected);
}

TEST_CASE("a guest that loses its Tarrow during the landing stays in the level") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    auto level = [&](size_t i) { return party[i], as<LevelStage>(StageManager->currentStage.get()); };
    for (int patience = 20'000; patience > 0 && !(level(0) && level(1) && Tarrows->local.first()); --patience)
        party.steps(1);
    REQUIRE(Tarrows->local.first());
    Tarrows->unregisterTarrow(Tarrows->local.first()); // as when the host removes it
    party.seconds(6);
    CHECK(level(1));
}
