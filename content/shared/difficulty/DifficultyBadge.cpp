#include "content/shared/difficulty/DifficultyBadge.h"
#include "engine/ui/Picture.h"

REGISTER(DifficultyBadge, c) {}

void DifficultyBadge::setStage(int level) {
  if (level < -2 || level > 3)
    return;
  int skulls = level < 1 ? level + 3 : level;
  auto skull = Texture::load(
      level < 1 ? "content/shared/difficulty/skull_difficulties_1"
                : "content/shared/difficulty/skull_difficulties_2");
  for (int i = 1; i <= 3; ++i)
    child<Picture>("Skull" + std::to_string(i))
        ->setPicture(i <= skulls ? skull : Shared<Texture>());
}
