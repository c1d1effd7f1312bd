#include "gui/platform/gamertag/GamerTagLabel.h"

REGISTER(GamerTagLabel, c) {}

void GamerTagLabel::set_gamer_tag(const std::string& gamerTag, const std::string& platform) {
    platformId = platform;
    setTranslates(false);
    setText(gamerTag);
}
