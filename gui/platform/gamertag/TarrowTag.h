// The number beside a Tarrow whose colour another one already has. It also decides which views show the
// player's name over the Tarrow.
#pragma once
#include "engine/ui/Label.h"

class GamerTagLabel;
class Tarrow;

class TarrowTag : public Label {
    NODE(TarrowTag, Label)
public:
    void follow(const Tarrow* tarrow, GamerTagLabel* name);
    void frame(double dt) override;

private:
    bool sharesColour() const;
    uint32_t viewsOfName() const; // one bit for each view that shows the name
    const Tarrow* tarrow = nullptr;
    GamerTagLabel* name = nullptr;
};
