// Shows the ore that the team has in stock.
#pragma once
#include "content/hud/HudElement.h"
#include <array>

class Inventory : public HudElement {
    NODE(Inventory, HudElement)
public:
    void init() override;
    void draw(Canvas& canvas) const override;
    const std::array<int64_t, 3>& counts() const { return stock; }

private:
    void setStock(size_t kind, int64_t amount);
    std::array<int64_t, 3> stock{}; // iron, water, sand
};
