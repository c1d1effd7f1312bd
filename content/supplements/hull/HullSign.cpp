/*
 * Places the copies of one picture along the hull once, when the node is ready, and from then on
 * only shows or hides them all together as the team's property changes. Without a Kolv or a team
 * it stays hidden and empty.
 */
#include "content/supplements/hull/HullSign.h"
#include "content/kolv/Kolv.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(HullSign, c) {
    c.field("property", &HullSign::property)
        .field("count", &HullSign::count)
        .field("from", &HullSign::from)
        .field("to", &HullSign::to)
        .field("inset", &HullSign::inset);
}

namespace {
constexpr double GROUND_Y = -8;
}

void HullSign::onReady() {
    hide();
    auto kolv = ancestor<Kolv>();
    if (!kolv || kolv->teamId.empty()) return;
    setMaterial(Style->spriteMaterial);
    Vec2 middle(kolv->globalPosition().x, 0);
    for (int i = 0; i < count; ++i) {
        // Three pictures from 0.2 to 0.8 land at 0.2, 0.5 and 0.8. A single one takes `from`,
        // which also avoids dividing by 0.
        auto [edge, angle] = kolv->getCupolaPosition(count > 1 ? lerp(from, to, i / (count - 1.0)) : from);
        Vec2 place = edge - middle + Vec2(0, inset).rotated(angle);
        if (inset < 0) place.y = GROUND_Y; // the picture stands on the ground
        copies.push_back({Transform(place), Colour::WHITE});
    }
    Data->follow(this, kolv->teamId + "." + property, &HullSign::showIf);
}
