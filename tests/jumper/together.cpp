// Blades, ropes and loads on several machines, over a bad line.
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "tests/Until.h"
#include "tests/jumper/Rope.h"

namespace {
using Hook = Tarrow3::HookState;
constexpr Weather STORM{.delay = 0.1, .loss = 0.05};
const Rows HALL{"11111111111111111111111111", "1........................1", "1........................1",
                "1........................1", "1........................1", "1............T...........1",
                "11111111111111111111111111"};

// A host and its clients in one hall, with helpers that read what a given machine shows. Machines
// that join late are left out of the setup, and a test lets them in with enter(). The helpers look
// at the first client's jumper, number 1, so the tests steer that one on machine 1.
struct Team : Rope {
    explicit Team(int clients, size_t late = 0) : Rope(clients, STORM, late, HALL) {
        // Adds `late` to the index instead of subtracting it from the unsigned size. With two
        // clients, one of them late, only machines 0 and 1 are set up.
        for (size_t i = 0; i + late < size(); ++i) {
            aimByPad(i);
            Tarrow3* own = jumper(i, i); // the jumpers stand apart, as one would take another's loads
            // Machines 0, 1 and 2 move their jumpers by -120, 0 and 120. The index becomes a
            // double first, as an unsigned 0 - 1 would wrap to a huge number.
            own->setGlobalPosition(own->globalPosition() + Vec2((double(i) - 1) * 120, 0));
        }
        steps(60);
    }
    void aimByPad(size_t machine) {
        (*this)[machine];
        Options->singleplayerUseGamepad = true;
        for (Tarrow* tarrow : Tarrows->getAll()) tarrow->onInputMethodChanged();
    }
    // Looks only at the direct children of the jumper's parent and skips dying ones, so a blade
    // that is just vanishing isn't counted.
    template <class T> std::vector<T*> shown(size_t machine) {
        std::vector<T*> all;
        for (auto& node : jumper(machine, 1)->parent()->children())
            if (auto found = as<T>(node.get()); found && !found->isDying()) all.push_back(found);
        return all;
    }
    // The tests compare two machines' lists by index, so these must come in the same order on
    // both.
    std::vector<KunaiCarrier*> carriers(size_t machine) {
        (*this)[machine];
        std::vector<KunaiCarrier*> all;
        for (auto& [uid, drop] : Level->drops->drops)
            if (auto carrier = as<KunaiCarrier>(drop.get()); carrier && !carrier->isDying())
                all.push_back(carrier);
        return all;
    }
    // The loads behind the first client's jumper, as a machine shows them.
    std::vector<int> row(size_t machine) {
        std::vector<int> uids;
        // A load that is missing on this machine gives -1 instead of being skipped, so the row
        // keeps its length and differs from the host's.
        for (auto& load : jumper(machine, 1)->carriedCarryables) uids.push_back(load ? load->UID : -1);
        return uids;
    }
    // Spawns the next load only after every machine shows the one before, so that all rows get the
    // same order in spite of delay and loss.
    void give(int count) {
        for (int i = 0; i < count; ++i) {
            size_t loads = row(0).size() + 1;
            Vec2 place = jumper(0, 1)->globalPosition() + Vec2(i, 0); // never exactly in line
            REQUIRE(Level->drops->networkSpawn({.type = "iron", .position = place}));
            for (size_t machine = 0; machine < size(); ++machine)
                REQUIRE(until(*this, [&] { return row(machine).size() == loads; }));
        }
    }
};
} // namespace

TEST_CASE("a client's blades fly on all machines and break the same rock") {
    Team team(2);
    auto cells = [&](size_t machine) {
        team[machine];
        return Level->map->getTileData().getRemainingMineableTileCount();
    };
    int before = cells(0);
    constexpr int BLADES = 12; // in a fan from wall to wall, so that each one breaks rock of its own
    for (int blade = 0; blade < BLADES; ++blade) {
        Tarrow3* player = team.jumper(1, 1);
        // Blade 0 flies at -7.5 degrees, the next at -22.5 and the last at -172.5: 15 degrees
        // apart and all upwards, as y grows downwards.
        player->aimDirectionInput = Vec2::fromAngle(-PI * (blade + 0.5) / BLADES);
        player->startAutoShoot();
        // Switched off at once, so that a single blade flies.
        player->autoShoot = false;
        CHECK(team.shown<Kunai>(1).size() == 1); // on the client's own machine the blade appears at once
        // The greatest number seen at one time in 100 steps. Exactly 1 rules out both a blade that
        // a machine never shows and one that it shows twice, such as its own early blade beside
        // the host's.
        size_t most[3] = {};
        for (int i = 0; i < 100; ++i) {
            team.steps(1);
            for (size_t machine : {0, 1, 2})
                most[machine] = std::max(most[machine], team.shown<Kunai>(machine).size());
        }
        for (size_t machine : {0, 1, 2}) CHECK(most[machine] == 1);
    }
    team.steps(60);
    // Counted on the host: twelve blades must have broken twelve cells, so none was lost and none
    // broke two.
    CHECK(before - cells(0) == BLADES);
    for (size_t machine : {1, 2}) CHECK(cells(machine) == cells(0));
}

TEST_CASE("all machines see a client's hook in the same place, also one that joins while it hangs") {
    Team team(2, 1);
    for (int round = 0; round < 4; ++round) {
        bool isLast = round == 3;
        // Throws up to the right and up to the left in turn; both directions have length 1, as
        // 0.36 + 0.64 = 1.
        team.jumper(1, 1)->aimDirectionInput = Vec2(round % 2 ? -0.6 : 0.6, -0.8);
        team.jumper(1, 1)->throwHook();
        team.steps(1);
        // on the client's own machine the hook appears with the next step
        CHECK(team.shown<HookKunai>(1).size() == 1);
        team.steps(120);
        REQUIRE(team.jumper(1, 1)->motion.hook == Hook::Attached);
        if (isLast) {
            // The third machine enters only after the hook has caught, so it saw nothing of the
            // throw.
            team.enter(2);
            team.steps(90);
        }
        Vec2 place = team.jumper(1, 1)->motion.hookPlace;
        for (size_t machine : {0, 2}) {
            if (machine == 2 && !isLast) continue;
            auto hooks = team.shown<HookKunai>(machine);
            REQUIRE(hooks.size() == 1);
            CHECK(hooks[0]->globalPosition().distanceTo(place) < 0.1);
            CHECK(team.jumper(machine, 1)->motion.gait == Tarrow3::Gait::Hanging);
        }
        team.jumper(1, 1)->releaseHookInput();
        team.steps(120);
        for (size_t machine : {0, 1}) CHECK(team.shown<HookKunai>(machine).empty());
    }
}

TEST_CASE("a jumper's loads hang, fly and come to rest in the same way on all machines") {
    Team team(2);
    for (int round = 0; round < 3; ++round) {
        team.give(3);
        REQUIRE(team.row(0).size() == 3);
        for (size_t machine : {1, 2}) CHECK(team.row(machine) == team.row(0));
        // The rounds throw up to the left, straight up and up to the right, so the three carriers
        // end in different places.
        team.jumper(1, 1)->aimDirectionInput = Vec2(round - 1, -1).normalized();
        CHECK(team.jumper(1, 1)->deploySingleCarrier());
        team.steps(150);
        for (size_t machine : {0, 1, 2}) {
            INFO(machine);
            CHECK(team.row(machine).empty());
            auto all = team.carriers(machine), atHost = team.carriers(0);
            // Carriers of earlier rounds stay in the hall, so there is one more after each round,
            // and the old ones are compared again too.
            REQUIRE(all.size() == size_t(round + 1));
            for (size_t i = 0; i < all.size(); ++i) {
                CHECK(all[i]->state == KunaiCarrier::State::OnRock);
                CHECK(all[i]->globalPosition().distanceTo(atHost[i]->globalPosition()) < 1);
                REQUIRE(all[i]->carriedCarryables.size() == 3);
                for (size_t load = 0; load < 3; ++load) {
                    CHECK(all[i]->carriedCarryables[load]->UID == atHost[i]->carriedCarryables[load]->UID);
                    CHECK(all[i]->carriedCarryables[load]->globalPosition().distanceTo(
                              atHost[i]->carriedCarryables[load]->globalPosition()) < 3);
                }
            }
        }
    }
}

TEST_CASE("invalid calls about a jumper change nothing, and the next valid one works") {
    Team team(2);
    team.road->weather.loss = 0; // each call arrives in time to be counted
    team.give(2);
    int load = team.row(0)[0];
    // Returns how many calls the host refused meanwhile. The host is made current before each
    // reading, because net() belongs to the current machine and the steps in between run the
    // others.
    auto refused = [&](size_t sender, size_t player, const std::string& call, std::vector<Value> arguments) {
        team[0];
        uint64_t before = net().refused;
        Call(team.jumper(sender, player), call, std::move(arguments)).to(HOST);
        team.steps(30);
        team[0];
        return net().refused - before;
    };
    Vec2 there = team.jumper(0, 1)->globalPosition(), up = Vec2::UP;
    using Uids = std::vector<int>;
    CHECK(refused(2, 1, "networkThrowKunai", {false, up, there}) == 1); // a throw for another player
    CHECK(refused(1, 1, "networkThrowKunai", {false, Vec2(NAN, 0), there}) == 1);
    CHECK(refused(1, 1, "networkThrowKunai", {false, up, there + Vec2(500, 0)}) == 1);
    CHECK(refused(1, 1, "network_kunai_carrier", {Value(Uids{load}), Vec2(NAN, 0), there}) == 1);
    // The number of refusals is left open here; what counts is that the first client's jumper
    // still has both loads, which is checked below.
    refused(2, 2, "network_kunai_carrier",
            // the load belongs to another player
            {Value(Uids{load}), up, team.jumper(0, 2)->globalPosition()});
    CHECK(refused(1, 1, "revealBySonar", {Vec2i(900, 3)}) == 1);
    CHECK(team.row(0).size() == 2);
    CHECK(team.shown<Kunai>(0).empty());
    const int gone = 4095;
    // An unknown load doesn't make the whole call invalid: it is passed over and the other one is
    // thrown, so the row goes from two to one.
    CHECK(refused(1, 1, "network_kunai_carrier", {Value(Uids{gone, load}), up, there}) == 0);
    CHECK(team.row(0).size() == 1);
}
