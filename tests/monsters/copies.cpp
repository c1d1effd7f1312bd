// Monsters on the machines of a session: the same everywhere, whoever hits them.
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/flyer/Flyer.h"
#include "content/worlds/Worldd.h"
#include "tests/kolv/Base.h"

namespace {
struct Field : Base {
    explicit Field(int clients) : Base(clients) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            auto world = makeScene<Worldd>("content/worlds/world1/World1");
            world->teamId = "team1";
            Level->worldsByTeamId["team1"] = tree().root()->add(world);
            auto monsters = make<MonsterSynchronizer>();
            monsters->setName("MonstersOfTeam1");
            monsters->target_connection_states = LEVEL_STAGE_SYNC;
            monsters->spawned.connect(monsters, [](Monster* monster) { tree().root()->add(monster); });
            tree().root()->add(monsters);
        }
        on(0);
    }
    static MonsterSynchronizer* monsters() { return tree().root()->child<MonsterSynchronizer>("MonstersOfTeam1"); }
    std::vector<Monster*> all(size_t player) {
        on(player);
        std::vector<Monster*> found;
        tree().each<Monster>("team1-monster", [&](Monster& monster) { found.push_back(&monster); });
        return found;
    }
    void spawn(std::string_view breed, const std::string& side) {
        on(0);
        auto kind = MonsterKind::named(breed);
        REQUIRE(kind);
        REQUIRE(monsters()->network_spawn(kind->type, kind->get_spawn_data(side, "team1"), "team1"));
    }
};
} // namespace

TEST_CASE("monsters are the same on all peers, and a death on one is a death on all") {
    Field field(2);
    field.road->weather = {.delay = 0.1, .loss = 0.05};
    for (auto breed : {"walker", "mucker", "rockman", "flyer"})
        for (auto side : {"left", "right"}) field.spawn(breed, side);
    field.seconds(6);
    auto host = field.all(0);
    REQUIRE(host.size() == 8);
    for (size_t client : {1, 2}) {
        auto copies = field.all(client);
        REQUIRE(copies.size() == 8);
        for (size_t i = 0; i < 8; ++i) {
            CHECK(copies[i]->UID == host[i]->UID);
            if (i < 6) CHECK(copies[i]->position().distanceTo(host[i]->position()) < 5);
        }
    }

    auto flyer = as<Flyer>(host[6]);
    auto firstSide = flyer->visit.side;
    for (int patience = 60; patience > 0 && flyer->visit.side == firstSide; --patience) field.seconds(1);
    field.seconds(2);
    for (size_t client : {1, 2}) {
        auto copy = as<Flyer>(field.all(client)[6]);
        CHECK(copy->visit.side != firstSide);
        CHECK(copy->visit.point == flyer->visit.point);
        CHECK(copy->visit.shots == flyer->visit.shots);
    }

    int64_t uid = host[0]->UID;
    field.all(1)[0]->hit("laser", 1000, 0);
    field.seconds(1);
    for (size_t peer : {0, 1, 2}) {
        field.on(peer);
        CHECK(!field.monsters()->getMonster(uid));
        CHECK(field.monsters()->count() == 7);
    }
    field.seconds(5);
    for (size_t peer : {0, 1, 2}) CHECK(field.all(peer).size() == 7);
    field.on(0);
}
