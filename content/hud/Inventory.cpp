/*
 * Follows the team's three stocks and draws each as an icon with a number, in a panel that is one
 * cell wider while a stock has reached 100.
 */
#include "content/hud/Inventory.h"
#include "engine/render/Canvas.h"
#include "systems/Const.h"
#include <algorithm>

REGISTER(Inventory, c) {}

// The order must match the pictures in the ores sheet, as one index selects the kind, the entry of
// `stock` and the picture.
static constexpr std::string_view KINDS[] = {Const::IRON, Const::WATER, Const::SAND};
static constexpr double HEIGHT_CELLS = 4; // 24 pixels, for three rows of 8

void Inventory::init() {
    resize({4, HEIGHT_CELLS});
    for (size_t i = 0; i < stock.size(); ++i)
        Data->follow(this, teamId + ".inventory." + std::string(KINDS[i]), &Inventory::setStock, i);
}

void Inventory::setStock(size_t kind, int64_t amount) {
    stock[kind] = amount;
    resize({std::ranges::max(stock) < 100 ? 4.0 : 5.0, HEIGHT_CELLS}); // wider if a number has three digits
}

void Inventory::draw(Canvas& canvas) const {
    constexpr double ROW_HEIGHT = 8, FIRST_ROW_TOP = 1, ICON_HEIGHT = 6;
    bool wide = elementSize.x > 4;
    for (size_t i = 0; i < stock.size(); ++i) {
        // The top row of each picture is empty, so the icons start one pixel above the digits.
        canvas.picture(Texture::load("content/hud/ores"),
                       {2, FIRST_ROW_TOP + i * ROW_HEIGHT - 1, 7, ICON_HEIGHT}, {i * 7.0, 0, 7, ICON_HEIGHT});
        // In the wide panel of 30 pixels, three digits reach from 14 to 28.
        drawNumber(canvas, stock[i], {wide ? size().x - 2 : 12, FIRST_ROW_TOP + i * ROW_HEIGHT}, wide);
    }
}
