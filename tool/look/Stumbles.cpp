#include "tool/look/Stumbles.h"
#include "engine/core/Text.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/scene/Tree.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/PanelBox.h"
#include "engine/ui/Surface.h"
#include "game/Tarrows.h"

namespace {
struct Reading {
    const Label* label;
    const Surface* surface;
    const Node* sheet; // the panel with the text, which covers what lies below
    Rect at;           // area of the text in `surface`
    double letters;    // height of the letters in pixels of the screen
};

const Node* sheetOf(const Label& label) {
    const Node* sheet = &label;
    while (sheet && !as<const PanelBox>(sheet)) sheet = sheet->parent();
    return sheet;
}

// The area of the lines themselves, as a label may be wider than its text.
Rect linesOf(const Label& label) {
    Value align = getField(label, "textAlign");
    std::string across = align.isText() ? align.text() : align.list()[0].text(),
                down = align.isText() ? align.text() : align.list()[1].text();
    auto shareOf = [](std::string_view word) {
        return word == "centre" ? 0.5f : word == "end" ? 1.0f : 0.0f;
    };
    Vec2 all = label.size(), lines = label.leastSize(label.wraps() ? all.x : 0);
    lines = {std::min(lines.x, all.x), std::min(lines.y, all.y)};
    return {{(all.x - lines.x) * shareOf(across), (all.y - lines.y) * shareOf(down)}, lines};
}

double lettersOf(const Label& label, const Transform& place) {
    double size = std::max(label.look("font").font()->size(), ui().leastLetters(&label));
    return size * place.y.length() * View::of(&label).screenScale().y;
}

bool isFaint(const Label& label) {
    constexpr float FAINT_OPACITY = 0.3f;
    float opacity = label.selfTint().a;
    for (Node* node = const_cast<Label*>(&label); node; node = node->parent())
        if (auto item = node->as2D()) opacity *= item->tint().a;
    return opacity < FAINT_OPACITY;
}

// The part of a label that is visible inside a list that scrolls.
Rect leftOf(const Label& label, Rect place, const Surface& surface) {
    for (Node* above = label.parent(); above; above = above->parent()) {
        auto outer = as<Control>(above);
        auto clip = outer ? outer->clipsBelow() : std::nullopt;
        auto frame = clip ? surface.placeOf(outer) : std::nullopt;
        if (frame) place = place.intersection(frame->toOuter(*clip));
    }
    return place;
}

void read(Node& node, std::vector<Reading>& all) {
    for (auto& child : node.children()) read(*child, all);
    auto label = as<Label>(&node);
    if (!label || trimmed(label->shownText()).empty() || isFaint(*label)) return;
    auto& surface = Surface::of(label);
    auto place = surface.placeOf(label);
    if (!place) return;
    Rect left = leftOf(*label, place->toOuter(linesOf(*label)), surface);
    if (left.size.x > 0 && left.size.y > 0)
        all.push_back({label, &surface, sheetOf(*label), left, lettersOf(*label, *place)});
}

bool isOnSheet(const Label& label) { // false for texts in the world, which may lie partly outside the picture
    for (Node* node = label.parent(); node && node->pictureRole() != Node::PictureRole::View;
         node = node->parent())
        if (as<Layer>(node)) return true;
    return false;
}
} // namespace

std::vector<std::string> stumbles() {
    constexpr double ALLOWED_OVERLAP = 3; // pixels; lines may overlap a little, as letters are less tall
    std::vector<Reading> all;
    read(*tree().root(), all);
    std::vector<std::string> found;
    constexpr double ROUNDING = 0.99;
    const double least = Interface::leastLetters(Tarrows->local.getCount() > 2) * ROUNDING;
    for (size_t i = 0; i < all.size(); ++i) {
        auto& [label, surface, sheet, at, letters] = all[i];
        if (isOnSheet(*label) && letters < least) // texts in the world may be seen from far away
            found.push_back(
                formatted("\"%s\" is %.0f %% too small", label->shownText(), 100 * (least / letters - 1)));
        Rect window{{}, View::of(label).logicalSize()};
        if (isOnSheet(*label) && window.intersects(at) && !window.grown(1).contains(at))
            found.push_back(formatted("\"%s\" leaves the picture", label->shownText()));
        for (size_t j = 0; j < i; ++j) {
            Rect shared = at.intersection(all[j].at);
            if (surface == all[j].surface && sheet == all[j].sheet && shared.size.x > ALLOWED_OVERLAP &&
                shared.size.y > ALLOWED_OVERLAP)
                found.push_back(
                    formatted("\"%s\" lies over \"%s\"", label->shownText(), all[j].label->shownText()));
        }
    }
    return found;
}
