#include "content/hud/Inventory.h"
#include "engine/render/Canvas.h"
#include "systems/Const.h"
#include <algorithm>

REGISTER(Inventory, c) {}

static constexpr std::string_view KINDS[] = {Const::IRON, Const::WATER, Const::SAND};

void Inventory::init() {
    resize({4, 3});
    for (auto kind : KINDS) follow(teamId + ".inventory." + std::string(kind));
}

void Inventory::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    for (size_t i = 0; i < stock.size(); ++i)
        if (key.ends_with(KINDS[i])) stock[i] = newValue.whole();
    resize({std::ranges::max(stock) < 100 ? 4.0 : 5.0, 3}); // room for a third digit
}

void Inventory::draw(Canvas& canvas) const {
    constexpr double ROW = HudGrid::CELL;
    bool wide = element_size.x > 4;
    for (size_t i = 0; i < stock.size(); ++i) {
        canvas.picture(Texture::load("content/hud/ores"), {2, i * ROW + 1, 7, ROW}, {i * 7.0, 0, 7, ROW});
        drawNumber(canvas, stock[i], {wide ? element_size.x * ROW - 2 : 11, i * ROW + 1}, wide);
    }
}
