/*
 * Lays out a settings row from the sizes and padding of its look, and draws a box behind it while
 * the focus lies inside.
 */
#include "systems/options/OptionRow.h"
#include "engine/ui/Surface.h"

REGISTER(OptionRow, c) { c.field("title", &OptionRow::title); }
REGISTER(OptionValue, c) {}

void OptionRow::onBuilt() {
    // Goes in at index 0, so that the title stands before children that are already there.
    auto label = insert(0, make<Label>());
    label->setName("Title");
    label->setText(title);
    label->setMinSize({look("titleWidth").number(), 0});
    label->setAlign(Align::Fill, Align::Centre);
    setPadding(look("lit").padding());
    setMinSize({0, look("height").number()});
}

void OptionRow::draw(Canvas& canvas) const {
    const Control* focused = Surface::of(this).focused();
    if (focused && isAbove(focused)) look("lit").drawBox(canvas, area());
    Super::draw(canvas);
}

// The control must lie within an OptionRow.
void OptionRow::hideWith(const Control* control) { control->ancestor<OptionRow>()->hide(); }

void OptionValue::onBuilt() {
    setTranslates(false);
    setTextAlign(Align::End);
    setAlign(Align::Fill, Align::Centre);
    setMinSize({look("width").number(), 0});
}
