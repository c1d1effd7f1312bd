// The converter: its trades, who may use it, and the list that it opens.
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/converter/ConverterPopup.h"
#include "engine/ui/Toggle.h"
#include "tests/gadgets/Found.h"
#include "tests/hunt/Hunt.h"
#include "tests/level/Night.h"

namespace {
using State = Converter::State;
// Works the converter at three levels: through direct calls in a Mill with short trades, through
// its list in a single level, and over a connection with a player who joins late. A trade runs
// from IDLE through PROCESSING to READY, and taking the product leads back to IDLE. Payment is
// checked when the trade starts, the product by counting drops. Presses are plain ints, as trades
// share one parameter with commands such as TAKE and QUEUE_ON.
int press(ConversionType type) { return int(type); }

Converter* inLevel() { return Level->getKolv("team1")->descendant<Converter>("Converter*"); }
// Runs one frame after adding the upgrade, before the converter is looked up in the Kolv. Works on
// the machine that is entered at the time.
Converter* build() {
    GameWorld->addUpgrade("converter", "team1");
    Program::current->frame(STEP);
    REQUIRE(inLevel());
    return inLevel();
}

struct Mill : Found {
    explicit Mill(int clients = 0) : Found("converter", clients) {
        // The setting is a share of the time between waves: if that were 80 seconds, 1/80 of it
        // would be one second.
        for (auto time : {".converter.ironwatertime", ".converter.ironcobalttime", ".converter.ironirontime"})
            Base::set(time, 1 / GameWorld->getTimeBetweenWaves("team1")); // makes each trade take a second
        // Starts from empty stores, so a test knows that whatever it finds there is its own.
        stock(0, 0, 0);
    }
    // Sets the stock on the host and leaves the host entered; the steps let clients hear of it.
    // The cobalt trade is paid from the sand entry.
    void stock(int iron, int water, int sand) {
        on(0);
        Base::set(".inventory.iron", iron), Base::set(".inventory.water", water);
        Base::set(".inventory.sand", sand);
        steps(5);
    }
    void use(size_t machine, int what) { at<Converter>(machine)->use(tarrow(machine), what); }
    State state(size_t machine) { return at<Converter>(machine)->state; }
    int iron() { return on(0), int(Base::get(".inventory.iron")); }
};
} // namespace

TEST_CASE("a converter takes what a trade costs and gives what it brings, or nothing happens") {
    // The rate goes in as value; in is what one trade costs and out is how many drops it yields.
    struct Case {
        ConversionType type;
        const char *rate, *from;
        double value;
        int in, out;
    };
    for (auto& [type, rate, from, value, in, out] : {
             Case{ConversionType::WATER_TO_IRON, ".converter.watertoiron", ".inventory.water", 4, 1, 4},
             Case{ConversionType::IRON_PER_WATER, ".converter.ironperwater", ".inventory.iron", 6, 6, 1},
             Case{ConversionType::COBALT_TO_IRON, ".converter.cobalttoiron", ".inventory.sand", 6, 1, 6},
             Case{ConversionType::IRON_PER_COBALT, ".converter.ironpercobalt", ".inventory.iron", 9, 9, 1},
             Case{ConversionType::IRON_TO_IRON, ".converter.irontoiron", ".inventory.iron", 2, 1, 2},
             Case{ConversionType::IRON_PER_WATER, ".converter.ironperwater", ".inventory.iron", 0.5, 1, 2},
         }) {
        INFO(rate << " " << value);
        Mill mill;
        Base::set(rate, value);
        // One unit short of the price: the converter must stay idle and the stock untouched.
        Base::set(from, in - 1);
        mill.use(0, press(type));
        mill.steps(3);
        CHECK(mill.state(0) == State::IDLE);
        CHECK(Base::get(from) == in - 1);
        // One unit more than the price, so exactly 1 must remain after paying.
        Base::set(from, in + 1);
        mill.use(0, press(type));
        mill.steps(3);
        CHECK(mill.state(0) == State::PROCESSING);
        CHECK(Base::get(from) == 1);
        mill.use(0, Converter::TAKE); // the product isn't ready yet
        // A second order during work must be ignored. Where a trade costs 1, the unit left over
        // could pay for it, and the check for a remaining 1 would fail.
        mill.use(0, press(type));
        mill.seconds(3);
        CHECK(mill.state(0) == State::READY);
        CHECK(Base::get(from) == 1);
        mill.use(0, Converter::TAKE);
        mill.seconds(1.5);
        CHECK(mill.state(0) == State::IDLE);
        // Despite its name, waterDrops counts drops of whatever kind, so it serves the iron trades
        // too.
        CHECK(mill.waterDrops() == out);
    }
}

TEST_CASE("two players who choose a trade at once pay once, and either may take the product") {
    Mill mill(1);
    mill.stock(0, 5, 0);
    // No step runs between the two calls, so neither machine can have heard of the other's choice.
    // Of 5 water, 4 must be left.
    for (size_t i : {0, 1}) mill.use(i, press(ConversionType::WATER_TO_IRON));
    mill.steps(6);
    CHECK(Base::get(".inventory.water") == 4);
    for (size_t i : {0, 1}) CHECK(mill.state(i) == State::PROCESSING);
    mill.seconds(3);
    for (size_t i : {0, 1}) CHECK(mill.state(i) == State::READY);
    // Both take at once as well, but a single product of 4 drops may come out.
    for (size_t i : {0, 1}) mill.use(i, Converter::TAKE);
    mill.seconds(1.5);
    CHECK(mill.state(1) == State::IDLE);
    CHECK(mill.waterDrops() == 4);
}

TEST_CASE("a converter with a queue repeats its trade whenever there is stock for it") {
    Mill mill;
    Base::set(".converter.queue", true);
    mill.stock(0, 2, 0);
    // Switched on before the trade is chosen, so the first trade already belongs to the queue.
    mill.use(0, Converter::QUEUE_ON);
    mill.use(0, press(ConversionType::WATER_TO_IRON));
    // Time for both trades. TAKE is never called: with the queue, the products come out by
    // themselves, 4 drops for each of the 2 water.
    mill.seconds(14);
    CHECK(Base::get(".inventory.water") == 0);
    CHECK(mill.waterDrops() == 8);
    CHECK(mill.state(0) == State::IDLE);
    // New stock alone must start the trade again, without another press.
    mill.stock(0, 1, 0);
    mill.seconds(1.2);
    CHECK(mill.state(0) == State::PROCESSING);
}

TEST_CASE("a saved converter goes on with its trade, and with the product that was on its way out") {
    Mill mill;
    mill.stock(0, 2, 0);
    mill.use(0, press(ConversionType::WATER_TO_IRON));
    mill.seconds(3);
    mill.use(0, Converter::TAKE);
    mill.steps(3);
    // Ordered three steps after TAKE, so that the save catches one product partly out and a second
    // trade already paid.
    mill.use(0, press(ConversionType::WATER_TO_IRON));
    mill.steps(3);
    int before = mill.waterDrops();
    Dict saved = mill.at<Converter>(0)->serialize();
    Mill later;
    later.at<Converter>(0)->deserialize(saved);
    later.seconds(5);
    // The later mill owes just the rest: if 1 of the 4 drops was out before saving, 3 must follow.
    // Its stores are empty, so the second trade can finish only on what was paid earlier.
    CHECK(later.waterDrops() == 4 - before);
    CHECK(later.state(0) == State::READY);
}

TEST_CASE("a press at the converter opens its list, the game waits, and the choice counts once it closes") {
    Night night;
    night.spoil = [](LevelStartData& data) { // opens the shaft
        data.tileData->setHardnessv({0, -1}, HARDNESS_SOFT);
        data.tileData->setResourcev({0, -1}, TILE_EMPTY);
    };
    night.start();
    night.seconds(3);
    Data->apply("team1.inventory.water", 1);
    Converter* converter = build();
    Data->apply("team1.converter.queue", true);
    // The converter may stand on either side of the Kolv, so the player is put on the side where
    // it is.
    double side = converter->globalPosition().x - Level->getKolv("team1")->globalPosition().x;
    Tarrows->first()->teleport(Vec2(side < 0 ? -4 : 4, 54));
    night.steps(4);
    night.tap("tarrow1_pickup");
    night.seconds(1);
    auto popup = tree().root()->descendant<ConverterPopup>("ConverterPopup");
    REQUIRE(popup);
    CHECK(GameWorld->paused);
    // One step up from the initial choice lies the queue switch. The steps after each tap let the
    // list take it in before the next.
    night.tap("ui_up"), night.steps(3);
    night.tap("ui_accept"), night.steps(3);
    CHECK(popup->descendant<Toggle>("ButtonQueue")->isOn());
    for (int i = 0; i < 4; ++i) night.tap("ui_up"), night.steps(3);
    night.tap("ui_accept");
    night.seconds(0.5);
    CHECK_FALSE(tree().root()->descendant("ConverterPopup"));
    CHECK_FALSE(GameWorld->paused);
    // The trade begins with the list closed and the pause over, and the 1 water is spent.
    CHECK(converter->state == State::PROCESSING);
    CHECK(Data->whole("team1.inventory.water") == 0);
    CHECK(Data->flag("team1.converter.queueselected"));
}

TEST_CASE("a player can still choose a trade after the other player at the screen has left") {
    for (int leaver : {0, 1}) {
        CAPTURE(leaver);
        Night night;
        night.startForTwo();
        Converter* converter = build();
        Data->apply("team1.inventory.water", 5);
        int stays = 1 - leaver;
        // Both players open the converter. With two at the screen the game isn't paused, unlike
        // for a single player.
        for (int device : {0, 1}) CHECK(converter->useHit(Tarrows->getLocalTarrowByDeviceId(device)));
        night.seconds(1);
        CHECK_FALSE(GameWorld->paused);
        Lobby->remove(leaver, 2);
        night.seconds(1);
        // The remaining player's device must still steer the list: four up reach the water trade,
        // which takes 1 of the 5.
        for (int i = 0; i < 4; ++i) night.tap("ui_up", stays), night.steps(3);
        night.tap("ui_accept", stays);
        night.seconds(1);
        CHECK(converter->state == State::PROCESSING);
        CHECK(Data->whole("team1.inventory.water") == 4);
        CHECK_FALSE(GameWorld->paused);
    }
}

TEST_CASE("a player who joins sees a converter at work, and can take its product over a bad line") {
    Hunt hunt(0);
    hunt[0];
    Converter* converter = build();
    Data->apply("team1.inventory.water", 5);
    CHECK(converter->use(Tarrows->first(), press(ConversionType::WATER_TO_IRON)));
    hunt.steps(3);
    // Prolongs the trade, so that it is still running when the new player has arrived.
    converter->processingCountdown = 60;
    size_t late = hunt.come();
    REQUIRE(inLevel());
    CHECK(inLevel()->state == State::PROCESSING);
    // Compares the joiner's countdown with the host's, which must agree to within a second.
    CHECK(std::abs(inLevel()->processingCountdown - converter->processingCountdown) < 1);
    // From here on messages are delayed, and some are lost.
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    hunt[0];
    // Cuts the wait short on the host alone; the client has to learn from it that the product is
    // ready.
    converter->processingCountdown = 0.1;
    hunt.seconds(3);
    hunt[late];
    CHECK(inLevel()->state == State::READY);
    // With a product ready, the press takes it, and the host must follow to IDLE.
    CHECK(inLevel()->useHit(Tarrows->first()));
    hunt.seconds(2);
    hunt[late];
    CHECK(inLevel()->state == State::IDLE);
    hunt[0];
    CHECK(converter->state == State::IDLE);
}
