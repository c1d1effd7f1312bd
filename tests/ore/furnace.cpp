// Furnaces: what burns for how long, who may feed them, and how much time that wins.
#include "content/gadgets/furnace/FurnaceStation.h"
#include "tests/gadgets/Found.h"

namespace {
struct Stove : Found {
    explicit Stove(int clients = 0) : Found("furnace", clients) {
        set(".monsters.wavedelay", 0), set(".monsters.cycle", 1), set(".inventory.iron", 5),
            set(".inventory.water", 5);
    }
    void feed(size_t player, const std::string& fuel = "iron") {
        on(player);
        at<FurnaceStation>(player)->fuelSelected(tarrow(player), fuel);
        steps(5);
        on(0);
    }
    double delay() { return on(0), get(".monsters.wavedelay"); }
    std::string state() { // stack, cycles left, burning
        on(0);
        return std::to_string(int(get(".furnace.ironstack"))) +
               std::to_string(int(get(".furnace.remainingcyclesironfuel"))) +
               (Data->flag("team1.furnace.isburningiron") ? "b" : "-");
    }
    void wave() { on(0), set(".monsters.cycle", get(".monsters.cycle") + 1), steps(2), on(0); }
};
} // namespace

TEST_CASE("one lump holds the next wave back at once; the others wait for theirs") {
    Stove stove;
    CHECK(stove.state() == "00-");
    stove.feed(0);
    CHECK(stove.state() == "00b");
    CHECK(stove.delay() == 15);
    CHECK(Base::get(".inventory.iron") == 4);
    stove.feed(0), stove.feed(0);
    CHECK(stove.state() == "20b"); // its last cycle: they wait
    CHECK(stove.delay() == 15);
    stove.feed(0); // the stack is full
    CHECK(Base::get(".inventory.iron") == 2);
    stove.wave();
    CHECK(stove.state() == "10b");
    CHECK(stove.delay() == 30);
    Base::set(".furnace.ironduration", 2), Base::set(".furnace.wavedelay", 10);
    stove.wave();
    CHECK(stove.state() == "01b");
    CHECK(stove.delay() == 55);
    stove.wave(), stove.wave();
    CHECK(stove.state() == "00-");
    CHECK(stove.delay() == 90); // the last only for what it gives in any case

    Base::set(".inventory.iron", 0);
    stove.feed(0);
    CHECK(stove.state() == "00-");
    Base::set(".furnace.maxironstack", 0);
    CHECK_FALSE(stove.at<FurnaceStation>(0)->canFocusUse(Crew::tarrow(0)));
}

TEST_CASE("two who feed it in one step get room for one; what doesn't burn, or for somebody else, changes "
          "nothing") {
    Stove stove(2);
    Base::set(".furnace.maxironstack", 1);
    stove.feed(0);
    stove.steps(5);
    for (size_t i : {1, 2}) stove.on(i), stove.at<FurnaceStation>(i)->fuelSelected(Crew::tarrow(i), "iron");
    stove.steps(10);
    CHECK(stove.state() == "10b");
    CHECK(Base::get(".inventory.iron") == 3);
    auto refused = [&] { return stove.on(0), net().refused; };
    auto before = refused();
    stove.feed(1, "relic");
    CHECK(refused() == before + 1);
    stove.on(1);
    stove.at<FurnaceStation>(1)->fuelSelected(Crew::tarrow(2), "iron");
    stove.steps(5);
    CHECK(refused() == before + 2);
    CHECK(stove.state() == "10b");
}
