// A player in a real level sits down, is told what there is to do, fights with the laser and gets up again.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/monster/Monster.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStage.h"
#include "stages/level/Monsters.h"
#include "stages/level/StationPopup.h"
#include "stages/manager/StageManager.h"
#include "systems/network/Lobby.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
struct Evening : Game {
    Evening() {
        makeServices(*this);
        GameWorld->init();
        Lobby->simple_add(-1);
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        GameWorld->prepareLevelStart(*data);
        data->tileData = std::make_shared<MapData>();
        for (int y = -1; y < 5; ++y)
            for (int x = -2; x <= 2; ++x) {
                bool edge = y < 0 || y > 3 || std::abs(x) == 2;
                data->tileData->set_biomev({x, y}, 0);
                data->tileData->set_hardnessv({x, y}, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                data->tileData->set_resourcev({x, y}, edge ? TILE_BORDER : TILE_DIRT_START);
            }
        data->biomes = {"grey"};
        StageManager->startStage("stages/level/level", data);
        seconds(5);
    }
    void play(std::string_view action) {
        tap(action);
        seconds(0.8);
    }
    StationPopup* popup() { return StageManager->currentStage->descendant<StationPopup>("StationPopup"); }
};
} // namespace

TEST_CASE("a player sits down, fights and gets up, and always sees which key leads on") {
    Evening evening;
    Kolv* kolv = Level->getKolv("team1");
    REQUIRE(kolv);
    REQUIRE(kolv->getWeapons().size() == 1);
    auto laser = as<LaserWeapon>(kolv->getWeapons()[0]);
    REQUIRE(laser);

    kolv->stations[0]->useHit(Tarrows->first());
    evening.seconds(0.5);
    auto popup = evening.popup();
    REQUIRE(popup);
    auto place = [&] { return popup->position().y + popup->size().y - as<Control>(popup->parent())->size().y; };
    CHECK(popup->isIn);
    CHECK(place() == 0);
    auto glyph = popup->descendant<Action>("kolv_battle");
    std::string key = glyph->picture()->path();
    Options->setUseGamepad(true, 0);
    CHECK(glyph->picture()->path() != key);
    Options->setUseGamepad(false);

    evening.play("kolv_battle");
    CHECK(place() == popup->size().y);
    CHECK(laser->inputReady);
    evening.press("kolv1_fire");
    evening.steps(3);
    CHECK(laser->firing);
    evening.release("kolv1_fire");

    SUBCASE("by the menu") {
        evening.play("ui_cancel");
        CHECK(place() == 0);
        evening.play("ui_cancel");
    }
    SUBCASE("thrown out in the midst of battle") {
        kolv->stations[0]->forceTarrowExit();
        evening.seconds(0.8);
    }
    CHECK(!laser->started);
    CHECK(!Tarrows->first()->isInsideStation);
    CHECK(!evening.popup());
}

TEST_CASE("a walker on its way to the Kolv burns") {
    Evening evening;
    Kolv* kolv = Level->getKolv("team1");
    Data->apply("team1.laser.aimline", true);
    kolv->stations[0]->useHit(Tarrows->first());
    evening.seconds(0.5);
    evening.play("kolv_battle");
    as<Monsters>(Level->monstersByTeamId["team1"])->networkSpawnMonster("walker", "left");
    Weak<Monster> walker = tree().first<Monster>("team1-monster");
    REQUIRE(walker);
    evening.press("ui_left"); // down to the ground
    evening.press("kolv1_fire");
    for (int patience = 60; patience > 0 && walker && walker->alive(); --patience) evening.seconds(1);
    CHECK(!(walker && walker->alive()));
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["walker"] == 0);
    evening.play("ui_cancel");
    evening.play("ui_cancel");
}
