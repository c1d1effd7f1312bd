// What a climber had in tow when its player dropped out is ore like any other.
#include "game/Tarrows.h"
#include "tests/climber/Haul.h"

TEST_CASE("a load whose climber has left meets other drops again") {
    Haul haul({"1111111", "1.....1", "1..T..1", "1111111"});
    auto ore = haul.load(2);
    uint32_t layers = put(haul.place() + Vec2(40, 0))->layers();
    haul.keys->desintegrate(); // as LevelStage does it
    Tarrows->unregisterTarrow(haul.climber);
    haul.climber->kill();
    haul.seconds(1);
    for (Carryable* load : ore) CHECK(load->layers() == layers);
}
