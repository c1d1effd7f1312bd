/*
 * Builds a new box each time the pointer enters the control, puts it below the control or, without
 * room there, above it, and lets signals of the control free it again. So no list of open tips is
 * kept.
 */
#include "gui/panels/Tooltip.h"
#include "engine/render/View.h"
#include "engine/ui/Label.h"
#include "systems/style/Style.h"

REGISTER(Tooltip, c) {}

constexpr int TOOLTIP_DRAW_ORDER = 4001; // above popups
constexpr float GAP_PIXELS = 4;

void Tooltip::give(Control* control, const std::string& text) {
    if (control->mouse == Mouse::Ignore) control->mouse = Mouse::Pass;
    control->pointerEntered.connect(control, [=] { show(control, text); });
}

void Tooltip::show(Control* control, const std::string& text) {
    Node* top = control; // added beside the topmost control, where no container clips or moves it
    while (as<Control>(top->parent())) top = top->parent();
    auto tip = make<Tooltip>();
    tip->setDrawOrderRelative(false);
    tip->setDrawOrder(TOOLTIP_DRAW_ORDER);
    auto label = tip->add(make<Label>());
    label->setTranslates(false);
    label->setText(text);
    label->setLook("font", Value("gui/fontsettings/SmallFontSettings"));
    Style->init(tip);
    top->parent()->add(tip);

    Rect below = control->shownArea();
    Vec2 room = View::of(control).logicalSize() - tip->leastSize();
    Vec2 at(below.position.x, below.end().y + GAP_PIXELS);
    if (at.y > room.y) at.y = below.position.y - GAP_PIXELS - tip->leastSize().y;
    // The room is the view less the tip: 1000 wide with a tip of 200 allows x up to 800. A tip
    // larger than the view makes it negative, and max() then puts it at the left or upper edge.
    tip->setPosition(at.min(room).max({}));
    control->pointerLeft.connect(tip, &Node::free);
    control->leaving.connect(tip, &Node::free);
}
