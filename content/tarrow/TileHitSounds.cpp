/*
 * Plays the child sounds whose names match a hit's hardness, tile type and buff; a name without a
 * child is skipped.
 */
#include "content/tarrow/TileHitSounds.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"

REGISTER(TileHitSounds, c) {}

void TileHitSounds::hit(const std::string& type, int hardness, double relativeHealth, bool buffed,
                        bool playHitPitch) const {
    auto play = [this](const std::string& name, double higher = 0) {
        auto sound = child<Sound>(name);
        if (!sound) return;
        sound->setAdditionalPitch(higher);
        sound->startSound();
    };
    play("TileHitHardness" + std::to_string(hardness));
    // The pitch rises from -0.2 at full health to 0.2 at none.
    if (playHitPitch) play("TileHitPitch", 0.4 * (1 - relativeHealth) - 0.2);
    play("TileHit" + StoreTools::startCaptialized(type));
    if (buffed) play("TileHitBuffed");
}
