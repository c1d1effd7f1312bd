// The packer and the prospection meter, which Tarrows wear.
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/gadgets/prospectionmeter/ProspectionMeter.h"
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/gadgets/ressourcepacker/ResourcePackerEffect.h"
#include "content/gadgets/ressourcepacker/ResourcePackerHud.h"
#include "content/shared/CarryInfluence.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "tests/gadgets/Quarry.h"
#include "tests/ore/Shaft.h"

namespace {
const std::vector<std::string> TUNNEL{"#####.#####", "####...####", "###########"};

// Every machine holds a packer for every player, and all Tarrows stand in the same spot in the
// tunnel.
struct Packers : Shaft {
    explicit Packers(int clients = 0) : Shaft(TUNNEL, clients) {
        Dict rules;
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            // Clients take over the host's data before they build their own packers, so all of
            // these start from the same values. The host therefore has to come first in the loop.
            if (i > 0) Data->replaceAll(rules);
            for (size_t player = 0; player < size(); ++player) {
                tarrow(player)->setPosition(at({0, 1}) + Vec2(0, -3));
                auto worn = makeScene<ResourcePacker>("content/gadgets/ressourcepacker/ResourcePacker");
                tarrow(player)->addAddition(worn);
            }
            if (i == 0) rules = Data->serialize();
        }
        steps(5);
        on(0);
        set(".resourcepacker.packcount", 10);
        // Gives the new pack count a few steps to take effect before a test uses a packer.
        steps(3);
        on(0);
    }
    // Returns the packer on the selected machine, so callers choose the machine first.
    ResourcePacker* packer(size_t player) { return tarrow(player)->child<ResourcePacker>(); }
    // Reads the host's count. Players are numbered from 1 in the data, so index 1 reads "player2".
    int left(size_t player) {
        return on(0),
               int(Data->real("player" + std::to_string(player + 1), ".resourcepacker.chargesremaining"));
    }
};
} // namespace

TEST_CASE("a packer turns the ore around it into one pack within two seconds") {
    Packers mine(1);
    static constexpr const char* KINDS[] = {"iron", "water", "sand"};
    // Ten lumps from x -29 to 29.5, which just fit into the three open cells, 72 wide. The kinds
    // take turns: four iron, three water, three sand.
    for (int i = 0; i < 10; ++i)
        Level->drops->networkSpawn(
            {.type = KINDS[i % 3], .position = Shaft::at({0, 1}) + Vec2(i * 6.5 - 29, 0)});
    mine.seconds(1);
    mine.on(1); // a client's player uses the packer
    CHECK(mine.packer(1)->executeSpecial1(Crew::tarrow(1)));
    // the client hears its own packer at once, without waiting for the host
    CHECK(mine.packer(1)->child<Sound>("PackingSound")->shouldPlay);
    mine.seconds(2);
    for (size_t i : {0, 1}) {
        mine.on(i);
        REQUIRE(Shaft::loose<PackedDrop>().size() == 1);
        CHECK(Shaft::loose<PackedDrop>()[0]->pack.lumps.size() >= 8);
        // Ten lumps and the pack make eleven things, less those inside it: with eight packed, two
        // lumps and the pack are left, 11 - 8 = 3.
        CHECK(Shaft::loose().size() == 11 - Shaft::loose<PackedDrop>()[0]->pack.lumps.size());
    }
    // By now the effect has to be gone on the client too, and one of the two charges is spent.
    mine.seconds(2);
    mine.on(1);
    CHECK_FALSE(Level->map->child<ResourcePackerEffect>());
    CHECK(mine.left(1) == 1);
}

TEST_CASE("ore that flies home by itself flies on as a pack") {
    Packers mine(1);
    // With speed 0 the bundled ore stays within the packer's reach, and 30 seconds outlast the
    // packing.
    for (auto [key, value] : {std::pair{"bundlespeed", 0}, {"bundleduration", 30}})
        Data->apply("player1.tarrow2.", key, value);
    std::vector<Carryable*> ore;
    for (int i = 0; i < 4; ++i)
        ore.push_back(Level->drops->networkSpawn(
            {.type = "iron", .position = Shaft::at({0, 1}) + Vec2(i * 6 - 9, 0), .carriers = {"player1"}}));
    mine.steps(5);
    mine.on(0);
    Level->drops->networkBundle(ore, {1, 0}, false, "player1");
    CHECK(mine.packer(0)->executeSpecial1(Crew::tarrow(0)));
    mine.seconds(2.2);
    for (size_t i : {0, 1}) {
        mine.on(i);
        REQUIRE(Shaft::loose<PackedDrop>().size() == 1);
        // The pack has to inherit the pull of its lumps on the client as well; without it the pack
        // would just lie there.
        auto pull = Shaft::loose<PackedDrop>()[0]->getCarryInfluence();
        REQUIRE(pull);
        CHECK(pull->isBundled());
        CHECK(pull->strength > 20);
    }
}

TEST_CASE("a pack of ten lumps fits through a tunnel of one cell, however the lumps lie in it") {
    // Each way turns the lumps and changes their distances. In way 1 the even lumps lie 9 from the
    // middle and the odd ones 16.
    for (int way = 0; way < 6; ++way) {
        CAPTURE(way);
        Quarry mine;
        PackedDrop::Contents net{.size = 0.45, .isNew = true};
        for (int i = 0; i < 10; ++i) // ten lumps at different distances from the packer's core
            net.lumps.push_back(
                {PackedDrop::IRON, Vec2::fromAngle(i * 2.4 + way) * (4 + (i * 7 + way * 5) % 14), double(i)});
        Tarrow* miner = Tarrows->first();
        // The miner starts one cell above the pack, which already hangs on him, so he tows it up
        // the whole tunnel.
        miner->teleport(Quarry::at({0, Quarry::DEEP - 1}));
        auto pack = Level->drops->networkSpawn({.type = "pack",
                                                .position = Quarry::at({0, Quarry::DEEP}),
                                                .team = "team1",
                                                .carriers = {miner->playerId},
                                                .data = net.bytes()});
        mine.seconds(1);
        auto stock = [](const char* key) { return Data->ofOr("team1.inventory.", key, 0).real(); };
        double before = stock("iron"), all = stock("totaliron");
        // Becomes empty when the pack is freed, which shows that the pack was used up and isn't
        // stuck somewhere.
        Weak<Carryable> towed = pack;
        mine.press("ui_up");
        mine.seconds(14);
        mine.release("ui_up");
        mine.seconds(4);
        CHECK_FALSE(towed);
        CHECK(stock("iron") == before + 10);
        // The running total must rise by the same ten as the stock, so no lump is lost or counted
        // twice.
        CHECK(stock("totaliron") == all + 10);
    }
}

TEST_CASE("a packer's charges come back one by one, and a changed rule never makes that slower") {
    Packers mine;
    // Tells whether the packer accepted the use.
    auto press = [&] { return mine.on(0), mine.packer(0)->executeSpecial1(Crew::tarrow(0)); };
    CHECK(press());
    mine.seconds(1);
    CHECK_FALSE(press()); // the packer is still cooling down
    // Four seconds after the first use the packer is ready again, and the second charge goes.
    mine.seconds(3);
    CHECK(press());
    CHECK(mine.left(0) == 0);
    // This is 39 seconds after the second use but 43 after the first. A charge takes 40, so one
    // counted from the first use would be back already.
    mine.seconds(39);
    CHECK(mine.left(0) == 0); // each use starts the time for charges anew
    mine.seconds(2);
    CHECK(mine.left(0) == 1);
    mine.on(0);
    // A longer time is turned back to 40, while the shorter 25 below is accepted.
    Base::set(".resourcepacker.rechargetime", 60);
    mine.steps(3);
    CHECK(Base::get(".resourcepacker.rechargetime") == 40);
    // More room fills up at once: the count goes from 1 to 4 without waiting for a charge.
    Base::set(".resourcepacker.charges", 4);
    CHECK(mine.left(0) == 4);
    CHECK(press());
    mine.on(0);
    Base::set(".resourcepacker.rechargetime", 25);
    // The use above left three, and one second more than the new time brings the fourth back.
    mine.seconds(26);
    CHECK(mine.left(0) == 4);

    Dict saved = mine.packer(0)->serialize(); // a player who comes back gets this state again
    Data->apply("player1.resourcepacker.chargesremaining", 1);
    // The count is kept in the data and outlives the packer. A new packer has to go on from 1 and
    // not start with a full set.
    mine.packer(0)->freeNow();
    Crew::tarrow(0)->addAddition(makeScene<ResourcePacker>("content/gadgets/ressourcepacker/ResourcePacker"));
    mine.steps(2);
    CHECK(mine.left(0) == 1);
}

TEST_CASE("the packer's ring in the HUD shows how many charges are left") {
    Packers mine;
    auto hud = makeScene<ResourcePackerHud>("content/gadgets/ressourcepacker/ResourcePackerHud");
    // The HUD reads one player's values, so it has to know team and player before init.
    hud->teamId = "team1", hud->playerId = "player1";
    tree().root()->add(hud);
    hud->init();
    for (int left : {2, 1}) {
        Data->apply("player1.resourcepacker.chargesremaining", left);
        // Five looks, seven steps apart, catch a ring that shows the right frame at first and then
        // plays on.
        for (int look = 0; look < 5; ++look) {
            mine.steps(7);
            mine.on(0);
            CHECK(hud->child<AnimatedSprite>("Ring")->shownFrame() == left);
        }
    }
}

TEST_CASE("the nearer the ore, the fuller its bar in the prospection meter") {
    // How many cells away the iron lies, and how long its bar should be.
    struct Case {
        int cells;
        double pixels;
    };
    // At four cells the bar is empty, yet the iron still counts as found.
    for (auto [cells, pixels] : {Case{1, 13}, {2, 8}, {3, 4}, {4, 0}}) {
        CAPTURE(cells);
        std::string row = "#####.#####";
        // Index 5 is the middle of the row, where the shaft is; one cell away is index 6, four
        // cells away index 9.
        row[size_t(5 + cells)] = 'i';
        Shaft mine({"#####.#####", row, "#####s#####"});
        Crew::tarrow(0)->setPosition(Shaft::at({0, 1}));
        auto meter = makeScene<ProspectionMeter>("content/gadgets/prospectionmeter/ProspectionMeter");
        meter->teamId = "team1", meter->playerId = "player1";
        tree().root()->add(meter);
        meter->init();
        mine.steps(3);
        mine.on(0);
        auto& iron = meter->rows[ProspectionMeter::IRON];
        CHECK(iron.found);
        // Compared in whole pixels, as the bar's length is rarely a whole number.
        CHECK(std::round(ProspectionMeter::FULL_BAR_LENGTH * iron.filling) == pixels);
        CHECK_FALSE(meter->rows[ProspectionMeter::SAND].found); // the meter finds sand only after an upgrade
        Data->apply("team1.prospectionmeter.sand", 1);
        // The sand lies directly below the Tarrow, so once the meter looks for it, its bar is
        // full.
        mine.seconds(1);
        mine.on(0);
        CHECK(meter->rows[ProspectionMeter::SAND].filling == 1);
        CHECK(meter->elementSize.y == 3);
    }
}
