// A player's name, as other players see it.
#pragma once
#include "engine/ui/Label.h"

class GamerTagLabel : public Label {
    NODE(GamerTagLabel, Label)
public:
    void set_gamer_tag(const std::string& gamerTag, const std::string& platformId = "");
    const std::string& platform() const { return platformId; }

private:
    std::string platformId;
};
