// Shows players' names over their Tarrows. Hides names that would cover another Tarrow, and adds a number if
// several Tarrows have the same colour.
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
    uint32_t viewsOfName() const;   // one bit for each view that shows the name
    const Tarrow* tarrow = nullptr; // the Tarrow below both labels
    GamerTagLabel* name = nullptr;
};
