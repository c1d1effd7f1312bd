/*
 * Turns a difficulty level into one to three skulls of one kind.
 */
#include "content/shared/difficulty/DifficultyBadge.h"
#include "engine/ui/Picture.h"

REGISTER(DifficultyBadge, c) {}

void DifficultyBadge::setStage(int level) {
    if (level < -2 || level > 3) return;
    bool isRed = level >= 1;
    // Levels -2, -1 and 0 give one, two and three normal skulls; 1 to 3 are already the number of
    // red ones.
    int skulls = isRed ? level : level + 3;
    auto skull =
        Texture::load("content/shared/difficulty/skull_difficulties_" + std::to_string(isRed ? 2 : 1));
    for (int i = 1; i <= 3; ++i)
        child<Picture>("Skull" + std::to_string(i))->setPicture(i <= skulls ? skull : Shared<Texture>());
}
