// Furnaces: which fuel burns how long, who may feed them, and how long they delay the next wave.
#include "content/gadgets/furnace/Fuel.h"
#include "content/gadgets/furnace/FurnaceStation.h"
#include "engine/render/Sprite.h"
#include "tests/gadgets/Found.h"
#include "tests/modes/Arena.h"

namespace {
// Each test starts from the same numbers, so stock and delay can be checked as absolute values: of
// five lumps of iron, three taken leave two.
struct Stove : Found {
    explicit Stove(int clients = 0) : Found("furnace", clients) {
        set(".monsters.wavedelay", 0), set(".monsters.cycle", 1), set(".inventory.iron", 5),
            set(".inventory.water", 5);
    }
    // The index picks both the machine and the Tarrow, so the request starts where that player
    // plays. Nothing is checked here: a refused or unpaid lump shows up only in the state, the
    // stock or the count of refusals.
    void feed(size_t player, const std::string& fuel = "iron") {
        on(player);
        at<FurnaceStation>(player)->fuelSelected(tarrow(player), fuel);
        steps(5);
        on(0);
    }
    // The switch to machine 0 comes first because get reads from the machine that is selected.
    double delay() { return on(0), get(".monsters.wavedelay"); }
    // "20b" means two waiting, no further cycle for the burning piece, and fire. The numbers have
    // no separator, so the text is clear only while both stay below ten.
    std::string state() { // pieces in the stack, remaining cycles, and "b" for burning
        on(0);
        return std::to_string(int(get(".furnace.ironstack"))) +
               std::to_string(int(get(".furnace.remainingcyclesironfuel"))) +
               (Data->flag("team1.furnace.isburningiron") ? "b" : "-");
    }
    void wave() { on(0), set(".monsters.cycle", get(".monsters.cycle") + 1), steps(2), on(0); }
};
} // namespace

TEST_CASE("the first lump in a furnace delays the next wave, and further lumps the waves after it") {
    Stove stove;
    CHECK(stove.state() == "00-");
    stove.feed(0);
    // The first lump burns at once and never shows up in the stack.
    CHECK(stove.state() == "00b");
    CHECK(stove.delay() == 15);
    CHECK(Base::get(".inventory.iron") == 4);
    stove.feed(0), stove.feed(0);
    CHECK(stove.state() == "20b"); // the first piece is in its last cycle, and two wait
    // One burning lump and two waiting ones, at one wave each, make three.
    CHECK(FUELS[0].waves("team1") == 3);
    // Waiting lumps add nothing yet; each adds its 15 when its own wave begins.
    CHECK(stove.delay() == 15);
    stove.feed(0); // the stack is full, so this piece isn't taken
    CHECK(Base::get(".inventory.iron") == 2);
    stove.wave();
    CHECK(stove.state() == "10b");
    CHECK(stove.delay() == 30);
    // Both rules change while one lump waits, so they apply to the next wave. That wave adds 15
    // for the fuel and 10 fixed: 30 + 25 = 55. The lump now lasts two cycles, hence one remaining
    // in "01b".
    Base::set(".furnace.ironduration", 2), Base::set(".furnace.wavedelay", 10);
    stove.wave();
    CHECK(stove.state() == "01b");
    CHECK(FUELS[0].waves("team1") == 2);
    CHECK(stove.delay() == 55);
    // The first of these waves still burns the lump and adds 25, which makes 80; the second adds
    // only 10.
    stove.wave(), stove.wave();
    CHECK(stove.state() == "00-");
    CHECK(FUELS[0].waves("team1") == 0);
    CHECK(stove.delay() == 90); // nothing burned in the last wave: it only added the fixed delay

    Base::set(".inventory.iron", 0);
    stove.feed(0);
    CHECK(stove.state() == "00-");
    Base::set(".furnace.maxironstack", 0);
    CHECK_FALSE(stove.at<FurnaceStation>(0)->canFocusUse(Crew::tarrow(0)));
}

TEST_CASE("two players can't overfill a furnace in one step, and wrong fuel is refused") {
    Stove stove(2);
    Base::set(".furnace.maxironstack", 1);
    stove.feed(0);
    stove.steps(5);
    // Both requests leave before a step passes, so each client still sees a free place. The host
    // has to settle it: one lump waits, one is turned away, and the stock falls from 4 to 3, not
    // to 2.
    for (size_t i : {1, 2}) stove.on(i), stove.at<FurnaceStation>(i)->fuelSelected(Crew::tarrow(i), "iron");
    stove.steps(10);
    CHECK(stove.state() == "10b");
    CHECK(Base::get(".inventory.iron") == 3);
    auto refused = [&] { return stove.on(0), net().refused; };
    auto before = refused();
    stove.feed(1, "relic");
    CHECK(refused() == before + 1);
    stove.on(1);
    // Player 1's machine names player 2's Tarrow. A client may not act for someone else, so this
    // counts as a refusal.
    stove.at<FurnaceStation>(1)->fuelSelected(Crew::tarrow(2), "iron");
    stove.steps(5);
    CHECK(refused() == before + 2);
    CHECK(stove.state() == "10b");
}

TEST_CASE("the second team's furnace looks like the first one's, and delays only its own waves") {
    Arena arena({.mode = "versus", .config = {{"versus-wincondition", "deathmatch"}}, .teams = 2});
    size_t guest = arena.come();
    // Each machine gets both teams' furnaces, since an upgrade is added on the machine that is
    // selected.
    for (size_t i : {size_t(0), guest})
        for (auto team : {"team1", "team2"}) arena[i], GameWorld->addUpgrade("furnace", team);
    arena.seconds(0.5);
    // Leaves the given machine selected, and what follows a call works on that machine.
    auto furnace = [&](size_t machine, const std::string& team) {
        arena[machine];
        auto found = Level->getKolv(team)->descendant<FurnaceStation>("FurnaceStation*");
        REQUIRE(found);
        return found;
    };
    // Positions are relative to the furnace, so the two teams' piles can be compared although the
    // furnaces stand in different places.
    auto lumps = [&](const std::string& team) { // x of each piece of fuel, from the furnace's middle
        std::vector<double> places;
        auto pile = furnace(0, team)->child<Node2D>("IronStack");
        for (auto& lump : pile->children()) places.push_back((pile->position() + lump->as2D()->position()).x);
        return places;
    };
    auto first = lumps("team1"), second = lumps("team2");
    REQUIRE(first.size() == 2);
    REQUIRE(second.size() == 2);
    for (size_t i : {0, 1}) CHECK(std::abs(first[i] - second[i]) <= 2); // the pieces lie a little untidily

    // Both teams have iron, so an empty stock can't be why the first team's furnace stays cold.
    for (auto team : {"team1", "team2"}) arena.apply(std::string(team) + ".inventory.iron", 3);
    arena.seconds(0.5);
    arena[guest];
    Tarrow* own = Tarrows->local.first();
    REQUIRE(own->teamId == "team2");
    double before = arena.of("team2.monsters.wavedelay").real();
    // The same Tarrow asks at both furnaces; only the one of its own team may take the lump.
    furnace(guest, "team2")->fuelSelected(own, "iron");
    furnace(guest, "team1")->fuelSelected(own, "iron");
    arena.seconds(0.2);
    CHECK(bool(arena.of("team2.furnace.isburningiron")));
    CHECK_FALSE(bool(arena.of("team1.furnace.isburningiron")));
    CHECK(arena.of("team2.monsters.wavedelay").real() > before + 14);
    CHECK(arena.of("team1.inventory.iron").real() == 3);
}
