#include "content/tarrow/TileHitSounds.h"
#include "content/map/tile/Tile.h"
#include "engine/audio/SoundPlayer.h"
#include "systems/data/StoreTools.h"

REGISTER(TileHitSounds, c) {}

void TileHitSounds::hit(const Tile& tile, bool buffed, bool playHitPitch) const {
    auto play = [this](const std::string& name, double pitch = 1) {
        auto sound = child<SoundPlayer>(name);
        if (!sound) return;
        sound->setPitch(pitch);
        sound->play();
    };
    play("TileHitHardness" + std::to_string(tile.hardness));
    if (playHitPitch) play("TileHitPitch", 0.8 + 0.4 * (1 - tile.relativeHealth()));
    play("TileHit" + StoreTools::startCaptialized(tile.type));
    if (buffed) play("TileHitBuffed");
}
