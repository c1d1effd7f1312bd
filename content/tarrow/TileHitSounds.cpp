#include "content/tarrow/TileHitSounds.h"
#include "content/map/tile/Tile.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"

REGISTER(TileHitSounds, c) {}

void TileHitSounds::hit(const Tile& tile, bool buffed, bool playHitPitch) const {
    auto play = [this](const std::string& name, double higher = 0) {
        auto sound = child<Sound>(name);
        if (!sound) return;
        sound->setAdditionalPitch(higher);
        sound->startSound();
    };
    play("TileHitHardness" + std::to_string(tile.hardness));
    if (playHitPitch) play("TileHitPitch", 0.4 * (1 - tile.relativeHealth()) - 0.2);
    play("TileHit" + StoreTools::startCaptialized(tile.type));
    if (buffed) play("TileHitBuffed");
}
