// Tells players apart who stand together: it hides the names that would cover heads, and gives all but the first
// Tarrow of one colour that player's number.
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
    uint32_t viewsOfName() const;   // a bit for each
    const Tarrow* tarrow = nullptr; // stands above both
    GamerTagLabel* name = nullptr;
};
