// A client asks again for a drop if the host's answer takes long. Once the client has the drop, it may let
// go of it at once.
#include "content/tarrow/TarrowInputProcessor.h"
#include "systems/network/Network.h"
#include "tests/Party.h"
#include "tests/tarrow/Pit.h"

namespace {
struct Pair : Party { // two machines with the same mine, which both show both players; the first is the host
    explicit Pair(Weather weather) : Party(1, weather) {
        Dict rules;
        for (size_t i : {0, 1}) {
            std::vector<int> ids{id(0), id(1)};
            makeServices((*this)[i]);
            Network->setStepping(true);
            if (i == 1) Data->replaceAll(rules.deepCopy()); // a client gets the host's properties
            auto trial = dig(HALL);
            auto other = std::make_shared<Client>();
            other->peerId = ids[1 - i], other->connectionState = LEVEL_STAGE_SYNC;
            Network->clients.push_back(other);
            for (int player : {0, 1})
                trial->join("player" + std::to_string(player + 1), ids[size_t(player)],
                            trial->map->getTilePos({player * 2, 4}));
            Tarrows->announceInitialTarrows();
            if (i == 0) rules = Data->serialize();
        }
        steps(30);
    }
    Tarrow1* guest(size_t machine) {
        (*this)[machine];
        return as<Tarrow1>(Tarrows->getTarrow("player2"));
    }
};
} // namespace

TEST_CASE("a drop that the client has asked for twice can still be let go at once") {
    Pair pair({.delay = 0.1});
    Vec2 at = pair.guest(0)->globalPosition();
    spawn("iron", at + Vec2(5, 3));
    pair.steps(14);
    pair.guest(1)->pickupHit();
    pair.steps(10);
    pair.guest(1)->pickupHit();
    for (int patience = 60; patience > 0 && pair.guest(1)->carriedCarryables.empty(); --patience)
        pair.steps(1);
    pair.steps(4);
    pair.guest(1)->dropHit();
    pair.steps(120);
    CHECK(pair.guest(0)->carriedCarryables.empty());
    CHECK(pair.guest(1)->carriedCarryables.empty());
}

TEST_CASE("a client that holds the key picks up as many drops with delay as without") {
    size_t taken[2];
    for (bool slow : {false, true}) {
        Pair pair({.delay = slow ? 0.1 : 0});
        Vec2 at = pair.guest(0)->globalPosition();
        for (int i = 0; i < 8; ++i) spawn("iron", at + Vec2(4 * i - 14, 6));
        pair.steps(14);
        // like a held key, which repeats
        for (int i = 0; i < 30; ++i) pair.guest(1)->pickupHold(), pair.steps(4);
        pair.guest(1)->pickupHoldStopped();
        pair.steps(30);
        taken[slow] = pair.guest(0)->carriedCarryables.size();
        // ignores errors about drops that were granted twice
        for (size_t machine : {0, 1}) pair[machine].takeErrors();
    }
    CHECK(taken[1] + 1 >= taken[0]);
}
