// Waves in a whole level: they come, hurt the Kolv, die, and the next one is counted down to.
#include "content/kolv/Kolv.h"
#include "content/map/MapData.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/waves/WaveGenerator.h"
#include "content/monster/flyer/Flyer.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStage.h"
#include "stages/level/Monsters.h"
#include "stages/manager/StageManager.h"
#include "systems/network/Lobby.h"
#include "tests/Game.h"

namespace {
struct Night : Game {
    Night() {
        makeServices(*this);
        GameWorld->init();
        Lobby->simple_add(-1);
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        Level->levelSeed = 5;
        GameWorld->prepareLevelStart(*data);
        data->tileData = std::make_shared<MapData>();
        for (int y = -1; y < 13; ++y)
            for (int x = -2; x <= 2; ++x) {
                bool edge = y < 0 || y > 11 || std::abs(x) == 2;
                data->tileData->set_biomev({x, y}, 0);
                data->tileData->set_hardnessv({x, y}, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                data->tileData->set_resourcev({x, y}, edge ? TILE_BORDER : TILE_DIRT_START);
            }
        data->biomes = {"grey"};
        StageManager->startStage("stages/level/level", data);
        for (int patience = 60; patience > 0 && !StageManager->isInLevel(); --patience) steps(1);
        seconds(4);
        monsters = as<Monsters>(Level->monstersByTeamId["team1"]);
        REQUIRE(monsters);
    }
    static double get(std::string_view key) { return Data->real("team1", key); }
    static void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
    std::vector<Monster*> living() const {
        std::vector<Monster*> all;
        for (auto& monster : monsters->monstersInWave)
            if (monster) all.push_back(monster);
        return all;
    }
    Monster* spawn(const std::string& breed, const std::string& side = "left") {
        monsters->networkSpawnMonster(breed, side);
        REQUIRE(!living().empty());
        return living().back();
    }
    Monsters* monsters;
};
} // namespace

TEST_CASE("a wave comes, hurts the Kolv and dies, and the next is counted down to") {
    Night night;
    double full = Night::get(".monsters.wavecooldown"), health = Night::get(".kolv.health");
    CHECK(full > 60);
    night.seconds(1);
    CHECK(Night::get(".monsters.wavecooldown") == full); // nobody has dug yet
    Data->apply("map.tilesdestroyed", 8);
    night.seconds(1);
    CHECK(Night::get(".monsters.wavecooldown") == doctest::Approx(full - 1).epsilon(0.01));

    Night::set(".monsters.wavecooldown", 0.01);
    night.seconds(1.9);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    CHECK(night.living().empty());
    night.seconds(1);
    CHECK(!night.living().empty());
    for (int patience = 60; patience > 0 && Night::get(".kolv.health") == health; --patience) night.seconds(1);
    CHECK(Night::get(".kolv.health") < health);
    for (int patience = 60; patience > 0 && Data->flag("team1.monsters.wavepresent"); --patience) {
        for (Monster* monster : night.living()) monster->hit("laser", 1000, 0);
        night.seconds(1);
    }
    CHECK(Night::get(".monsters.cycle") == 1);
    CHECK(GameWorld->runStats["team1.monsters_killed"].real() >= 1);
    double next = Night::get(".monsters.wavecooldown");
    night.seconds(5);
    CHECK(Night::get(".monsters.wavecooldown") < next);
    CHECK(tree().group("team1-monster").empty());
}

TEST_CASE("on every way every kind that walks reaches the Kolv, and goes home when it is lost") {
    for (std::string breed : {"walker", "mucker", "rockman"})
        for (std::string side : {"left", "right"}) {
            CAPTURE(breed);
            CAPTURE(side);
            Night night;
            size_t ways = as<Worldd>(Level->worldsByTeamId["team1"])->getPaths("walk_medium", side).size();
            for (size_t i = 0; i < ways; ++i) night.spawn(breed, side); // each takes the emptiest
            auto walkers = night.living();
            std::vector<float> starts;
            for (Monster* walker : walkers) starts.push_back(walker->position().x);
            night.seconds(50);
            for (Monster* walker : walkers) CHECK(walker->sprite->animation() == "attack");
            CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"][breed] > 0);
            night.monsters->disabled = true;
            for (Monster* walker : walkers) walker->onGameLost();
            night.seconds(60);
            for (size_t i = 0; i < walkers.size(); ++i) CHECK(walkers[i]->position().x == doctest::Approx(starts[i]).epsilon(0.01));
        }
}

TEST_CASE("hits hurt by the team's factor, and stun slows and halts") {
    Night night;
    Monster* walker = night.spawn("walker");
    Night::set(".monstermodifiers.damagetaken", 1.5);
    float health = walker->currentHealth;
    walker->hit("laser", 4, 0), walker->hit("laser", 6, 0);
    night.steps(1);
    CHECK(walker->currentHealth == health - 15);

    double before = walker->position().x;
    night.seconds(1);
    double pace = walker->position().x - before;
    walker->sustainStun(walker->fullStunAt / 2, 2);
    night.steps(30);
    before = walker->position().x;
    night.seconds(1);
    CHECK((walker->position().x - before) / pace == doctest::Approx(0.5).epsilon(0.05));

    walker->sustainStun(walker->fullStunAt * 2, 1);
    night.seconds(0.5);
    CHECK(walker->stunned);
    CHECK(walker->sprite->animation() == "hit");
    before = walker->position().x;
    int patience = 300;
    while (walker->stunned && --patience) night.steps(1);
    night.steps(28);
    CHECK(walker->position().x == before);
    night.steps(5);
    CHECK(walker->position().x > before);
    CHECK(walker->sprite->animation() == "walk");
}

TEST_CASE("waves are as heavy as they should be") {
    Night night;
    auto generator = night.monsters->child<WaveGenerator>();
    std::vector<std::string> warnings;
    night.log.listen([&](Log::Level level, std::string_view line) {
        if (level != Log::Level::Info) warnings.emplace_back(line);
    });
    for (double weight : {15, 56, 150, 400, 1000})
        for (int i = 0; i < 20; ++i) {
            Wave wave = generator->generateWave(weight, 1);
            CHECK(std::abs(wave.getWeight() - weight) <= weight * 0.1 + 5);
            CHECK(wave.getMonsterCount() > 0);
        }
    CHECK(warnings.empty());
}

TEST_CASE("a battle that stalls is pushed on") {
    Night night;
    GameWorld->runStarted = true;
    Night::set(".monsters.wavecooldown", 0.01);
    auto hold = [&](double time) {
        for (; time > 0; time -= 0.25) {
            for (Monster* monster : night.living()) monster->sustainStun(100, 5);
            night.seconds(0.25);
        }
    };
    hold(40);
    CHECK(Night::get(".monsters.cycle") == 1);
    CHECK(night.monsters->forceCountdown);
    CHECK(GameWorld->runStats["team1.waves_stalled"].real() == 1);
    size_t heads = night.living().size();
    hold(20);
    CHECK(night.living().size() == heads + 2);
    night.monsters->startFinalAct();
    CHECK(!night.monsters->forceCountdown);
    CHECK(night.monsters->currentWave->getWeight() >= 715);
    hold(3);
    CHECK(night.monsters->finale);
    CHECK(night.monsters->currentWave->getWeight() >= 715);
}

TEST_CASE("packets that make no sense bring nothing, and the next good one works") {
    Night night;
    auto synchronizer = night.monsters->monsterSynchronizer;
    auto packet = [](int type, Bytes data, const std::string& team = "team1") {
        PackedByteStream out;
        out.encode_u8(type), out.encode_u32(7), out.encode_var(team), out.append_array(data);
        return out.data;
    };
    Bytes good = MonsterKind::named("walker")->get_spawn_data("left", "team1");
    Bytes elsewhere = good;
    elsewhere[1] = 99; // a way that the world lacks
    for (auto& bad : {packet(24, good), packet(Monster::WALKER, Bytes(good.begin(), good.end() - 2)), packet(Monster::WALKER, elsewhere),
                      packet(Monster::WALKER, good, "team7"), Bytes{0, 1}}) {
        synchronizer->spawn_from_bytes(bad);
        CHECK(night.takeErrors().size() == 1);
        CHECK(synchronizer->count() == 0);
    }
    Data->apply("walker.health", 0);
    CHECK(!synchronizer->network_spawn(Monster::WALKER, good, "team1"));
    CHECK(night.takeErrors().size() == 1);
    Data->apply("walker.health", 30);
    synchronizer->spawn_from_bytes(packet(Monster::WALKER, good));
    synchronizer->spawn_from_bytes(packet(Monster::WALKER, good)); // the same again
    CHECK(synchronizer->count() == 1);
}

TEST_CASE("a late copy stands where the first one does") {
    Night night;
    for (std::string breed : {"walker", "mucker", "rockman"}) {
        CAPTURE(breed);
        Monster* first = night.spawn(breed, "right");
        night.seconds(2);
        PackedByteStream state;
        auto synchronizer = night.monsters->monsterSynchronizer;
        synchronizer->get_initial_data(2, state);
        Vec2 place = first->position();
        first->free();
        night.steps(1);
        auto in = PackedByteStream::from_bytes(state.data);
        synchronizer->set_initial_data(in);
        auto copies = night.living();
        REQUIRE(copies.size() == 1);
        CHECK(copies[0]->position() == place);
        CHECK(copies[0]->sprite->flipX);
        night.seconds(1);
        CHECK(copies[0]->position().x < place.x);
        copies[0]->free();
        night.steps(1);
    }
}

TEST_CASE("a flyer can be hit only while it is near, shoots at the Kolv, and changes sides") {
    Night night;
    Night::set(".shield.stage", 0); // else it swallows them
    auto flyer = as<Flyer>(night.spawn("flyer"));
    CHECK(flyer->visit.side == "right");
    flyer->hit("laser", 5, 0);
    night.steps(2);
    CHECK(flyer->currentHealth == flyer->maxHealth);
    for (int patience = 60; patience > 0 && flyer->phase != Flyer::SHOOT; --patience) night.seconds(0.5);
    flyer->hit("laser", 5, 0);
    night.steps(2);
    CHECK(flyer->currentHealth == flyer->maxHealth - 5);
    for (int patience = 60; patience > 0 && flyer->visit.side == "right"; --patience) night.seconds(0.5);
    CHECK(flyer->visit.side == "left");
    night.seconds(3);
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["flyer"] >= 12);
}

TEST_CASE("a wave goes on from a save") {
    Night night;
    GameWorld->runStarted = true;
    Night::set(".monsters.wavecooldown", 0.01);
    night.seconds(3);
    Dict saved = night.monsters->serialize();
    size_t length = night.monsters->spawnPlan.size();
    Night::set(".monsters.wavepresent", false);
    night.monsters->spawnPlan.clear();
    night.monsters->currentWave.reset();
    night.monsters->deserialize(saved);
    GameWorld->savegame_loaded();
    CHECK(night.living().empty());
    CHECK(night.monsters->spawnPlan.size() == length);
    CHECK(night.monsters->currentWave->maxMonsters == 13);
    CHECK(Data->flag("team1.monsters.wavepresent"));
}

TEST_CASE("in a pause all stand still") {
    Night night;
    Monster *walker = night.spawn("walker"), *flyer = night.spawn("flyer");
    night.seconds(1);
    auto stage = as<LevelStage>(StageManager->currentStage);
    stage->pause(true);
    night.steps(2);
    Vec2 ground = walker->position(), air = flyer->position();
    walker->hit("laser", 1000, 0);
    night.seconds(2);
    CHECK(walker->position() == ground);
    CHECK(flyer->position() == air);
    CHECK(walker->alive());
    stage->unpause(true);
    night.seconds(0.5);
    CHECK(!walker->alive());
    CHECK(flyer->position() != air);
}
