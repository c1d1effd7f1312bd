// What one of two teams sees, hears and suffers is its own affair.
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/Monster.h"
#include "content/monster/ambience/BattleAmbience.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/audio/Mixer.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "tests/modes/Arena.h"

namespace {
// Starts matches between two teams, and once a mode without rivals, and checks that sound, camera,
// damage and ownership follow the right team. The helper picks the deathmatch rule and the number
// of seats; where a test needs a second machine, it joins through come(). Some tests change the
// start data in a spoil hook, set before the Arena is built. They then teleport players, spawn
// monsters for a given team and compare the results by team. After stepping they index the arena
// again, so that the globals belong to the machine they mean.
Arena::Kind versus(int seats = 1) { return {"versus", {{"versus-wincondition", "deathmatch"}}, 2, seats}; }
} // namespace

TEST_CASE("players of both teams hear the battle at home muffled while they are deep in the mine") {
    for (int team : {1, 2}) {
        CAPTURE(team);
        std::string own = "team" + std::to_string(team);
        auto kind = versus();
        // Loadout and lobby both name the player's team, so they are changed together; otherwise
        // they would disagree about which Kolv is home.
        kind.spoil = [&](LevelStartData& data) {
            data.loadout->tarrows[0]->teamId = own;
            Lobby->members[0]->teamId = team;
        };
        Arena arena(kind);
        arena[0];
        Tarrows->first()->teleport({Tarrows->first()->globalPosition().x, 1500});
        arena.steps(5);
        arena[0];
        auto ambience = Level->monstersByTeamId[own]->child<BattleAmbience>();
        auto loop = as<SoundPlayer>(ambience->children()[0].get());
        CHECK(mixer().effect(mixer().busNumber(loop->bus()), 1).on);
    }
}

TEST_CASE("a hornet that stings one team's Kolv doesn't shake the view of a player of the other team") {
    Arena arena(versus());
    arena[0];
    Tarrow* player = Tarrows->first(); // of the first team
    double most = 0, health = Data->real("team2.kolv.health");
    Monsters::of("team2")->networkSpawnMonster("hornet", "right");
    // Keeps the largest offset over 2400 steps, so even a shake of a single step is caught. The
    // repeated teleport holds the player at depth 2000 whatever a step does.
    for (int step = 0; step < 60 * 40; ++step) {
        player->teleport({0, 2000}); // far below both Kolvs
        arena.steps(1);
        arena[0];
        most = std::max(most, double(InputSystem->getCamera(player->playerId)->offset().length()));
    }
    // If the hornet never stung, the check for shaking would pass without proving anything, so
    // lost health is demanded first.
    REQUIRE(Data->real("team2.kolv.health") < health);
    CHECK(most == 0);
}

TEST_CASE("a team's hammers don't strike the monsters that attack the other team") {
    Arena arena(versus());
    arena[0];
    GameWorld->serverAddUpgrade("shockwave", "team1");
    arena.seconds(1), arena[0];
    Tarrows->first()->teleport(Level->getKolv("team1")->stations[0]->getTarrowPosition());
    arena.seconds(1), arena[0].tap("ui_select");
    arena.seconds(1), arena[0];
    // Both teams get the same walker from the same side, so a difference in damage comes from the
    // team. The tally for team 1 must be above 0, or the 0 of team 2 would mean nothing.
    for (std::string team : {"team1", "team2"}) {
        Data->apply(team + ".monsters.wavepresent", true);
        Monsters::of(team)->networkSpawnMonster("walker", "left");
    }
    arena.steps(5), arena[0].tap("kolv_battle");
    for (int second = 0; second < 20; ++second) arena[0].tap("kolv_ability2"), arena.seconds(1);
    arena[0];
    CHECK(GameWorld->trackedDamageDealtByTeamId["team1"]["shockwave"] > 0);
    CHECK(GameWorld->trackedDamageDealtByTeamId["team2"]["shockwave"] == 0);
}

TEST_CASE("the spire's splinters hurt only the monsters that attack its own team") {
    Arena arena(versus());
    arena[0];
    GameWorld->serverAddUpgrade("spire", "team1");
    for (auto [key, value] :
         {std::pair{"autonomy", 1}, {"splitshot", 1}, {"splitshotground", 1}, {"capacity", 99}})
        Data->apply("team1.spire." + std::string(key), value);
    Data->apply("team1.spire.splitshotdamage", 8), Data->apply("team1.spire.splitshotspeed", 200);
    for (std::string team : {"team1", "team2"}) {
        Data->apply(team + ".monsters.wavepresent", true);
        Monsters::of(team)->networkSpawnMonster("walker", "left");
    }
    for (int second = 0; second < 20; ++second) {
        arena.seconds(1), arena[0];
        // The group holds the monsters of both teams, and a projectile is placed at the centre of
        // each. Splinters can therefore start right beside team 2's monster too, so its 0 can't be
        // put down to distance.
        tree().each<Monster>("monster", [](Monster& monster) { // bursts right at the monster
            auto shot = makeScene<DirectProjectile>("content/monster/flyer/FlyerProjectile");
            shot->teamId = "team1", shot->damageSource = "flyer", shot->damage = 16;
            shot->setPosition(monster.getCenter());
            shot->origin = shot->position(), shot->target = shot->position() + Vec2(300, 0);
            Level->viewports->addElement(shot);
        });
    }
    CHECK(GameWorld->trackedDamageDealtByTeamId["team1"]["spire"] > 0);
    CHECK(GameWorld->trackedDamageDealtByTeamId["team2"]["spire"] == 0);
}

TEST_CASE("a team's weapons leave the other team's monsters alone, on all machines") {
    for (size_t shooter : {0, 1}) {
        CAPTURE(shooter);
        auto kind = versus(2);
        kind.spoil = [](LevelStartData& data) { // the Kolvs stand 50 cells apart, as in real mines
            data.tileData = smallMine();
            // Copies a strip, x from -2 to 2 and y from -2 to 12, to 50 cells further right: (1,
            // 3) becomes (51, 3). In the top row just x = 0 is copied, as the door.
            for (int y = -2; y < 13; ++y)
                for (int x = -2; x <= 2; ++x) {
                    if (y == -2 && x != 0) continue;
                    bool isDoor = y == -2;
                    Vec2i from(x, y), to(x + 50, y);
                    // The door is opened in the source before the lines below read it, so (50, -2)
                    // becomes the same soft, empty cell.
                    if (isDoor)
                        data.tileData->setBiomev(from, 0), data.tileData->setResourcev(from, TILE_EMPTY);
                    if (isDoor) data.tileData->setHardnessv(from, HARDNESS_SOFT);
                    data.tileData->setBiomev(to, 0);
                    data.tileData->setHardnessv(to, data.tileData->getHardnessv(from));
                    data.tileData->setResourcev(to, data.tileData->getResourcev(from));
                }
        };
        Arena arena(kind, {.delay = 0.05});
        arena.come();
        arena.seconds(1);
        for (int page = 0; page < 4; ++page) arena[shooter].tap("ui_accept"), arena.seconds(0.5);
        arena[shooter];
        Tarrow* player = Tarrows->local.first();
        auto seat = Level->getKolv(player->teamId)->stations[0];
        player->teleport(seat->getTarrowPosition());
        arena.seconds(0.3);
        arena[shooter], seat->useHit(player);
        arena.seconds(0.5);
        arena[shooter].tap("kolv_battle");
        // to the end of the rail, where the laser points along the ground toward the other Kolv
        arena[shooter].press(shooter ? "ui_left" : "ui_right");
        arena.seconds(4);
        arena[shooter].press("kolv1_fire");
        arena[0];
        // The targets come from the shooter's side and so walk between the two Kolvs, through the
        // line of fire. For shooter 0 they belong to team 2 and come from the left.
        std::string other = shooter ? "team1" : "team2";
        for (int i = 0; i < 6; ++i)
            Monsters::of(other)->networkSpawnMonster("walker", shooter ? "right" : "left");
        arena.seconds(6);
        // Both machines are counted, since a monster killed on just one of them would leave 5
        // there and 6 on the other.
        for (size_t machine : {0, 1}) {
            CAPTURE(machine);
            arena[machine];
            int living = 0;
            tree().each<Monster>(other + "-monster", [&](Monster& monster) { living += !monster.dead; });
            CHECK(living == 6);
        }
    }
}

TEST_CASE("a stolen drillbot goes on working once its new team's night is over") {
    auto kind = versus(2);
    kind.spoil = [](LevelStartData& data) {
        for (int y = -1; y < 8; ++y)
            data.tileData->setHardnessv({0, y}, 0), data.tileData->setResourcev({0, y}, TILE_EMPTY);
    };
    Arena arena(kind);
    arena.come();
    arena[0];
    GameWorld->serverAddUpgrade("drillbot", "team1");
    auto bot = as<Drillbot>(Level->drops->networkSpawn(
        {.type = "drillbot", .position = Level->map->getTilePos({0, 5}), .team = "team1"}));
    arena.seconds(3), arena[0];
    Tarrow* thief = Tarrows->getTarrow("player2");
    thief->teleport(bot->globalPosition());
    arena.steps(5), arena[0];
    // Picking up and dropping is what changes the owner: the bot is spawned for team 1, carried by
    // player2, and must then be in team 2's group.
    thief->attachCarry(bot);
    arena.seconds(1), arena[0];
    thief->dropCarry(bot);
    bot->teleport(Level->map->getTilePos({0, 5}));
    arena.seconds(2), arena[0];
    CHECK(bot->isIn("team2-drillbots"));
    // Night comes first, so the second pass proves that the fear ends again, not just that it was
    // absent.
    for (bool isNight : {true, false}) {
        for (auto key : {"team2.monsters.wavepresent", "team2.monsters.wavebattle"})
            Data->apply(key, isNight);
        arena.seconds(8), arena[0];
        CHECK((bot->descendant<AnimatedSprite>("Sprite")->animation() == "scared") == isNight);
    }
}

TEST_CASE("a player in the mine sees how the own Kolv falls") {
    for (bool hasRivals : {false, true}) {
        CAPTURE(hasRivals);
        Arena arena(hasRivals ? versus() : Arena::Kind{"relichunt", {}, 1, 1});
        arena[0];
        Tarrow* player = Tarrows->first();
        player->teleport({0, 800});
        arena.seconds(3), arena[0];
        Data->apply("team1.kolv.health", 0);
        Kolv* kolv = Level->getKolv("team1");
        for (int patience = 600; patience > 0 && !kolv->collapsed; --patience) arena.steps(1), arena[0];
        REQUIRE(kolv->collapsed);
        auto camera = Level->viewports->getViewportContainer(player)->getCam();
        for (int second = 0; second < 3; ++second) {
            CAPTURE(second);
            // Negative y lies above the mine, while the player was put at 800, so the camera must
            // have left the player. Checking at once and after one and two seconds shows that it
            // stays there.
            CHECK(camera->globalPosition().y < 0);
            arena.seconds(1), arena[0];
        }
    }
}
