// What the team has in stock.
#pragma once
#include "content/hud/HudElement.h"
#include <array>

class Inventory : public HudElement {
    NODE(Inventory, HudElement)
public:
    void init() override;
    void draw(Canvas& canvas) const override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    const std::array<int64_t, 3>& counts() const { return stock; }

private:
    std::array<int64_t, 3> stock{}; // iron, water, sand
};
