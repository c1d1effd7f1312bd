/*
 * Joins a label, a text field and two buttons into one number input. `now` is the current value
 * and `kept` the one to return to. Typing a fitting number moves only `now`, while setValue moves
 * both and rewrites the text. The buttons, confirming and losing the focus all end in setValue.
 */
#include "engine/ui/NumberField.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include <cmath>

REGISTER(NumberField, c) {
    c.field("lowest", &NumberField::lowest)
        .field("highest", &NumberField::highest)
        .field("step", &NumberField::step)
        .field("title", &NumberField::title, &NumberField::setTitle)
        .field("value", &NumberField::value, &NumberField::setValue);
}

constexpr Vec2 LEAST_FIELD_SIZE{84, 0};
constexpr double PARTS_OF_ONE = 1e6; // values are rounded to a millionth, so that 0.1 + 0.2 stays 0.3

NumberField::NumberField() : label(add(make<Label>())), field(add(make<TextField>())) {
    label->setTranslates(false);
    label->setWraps(true);
    label->setExpand({1, 0});
    field->setMinSize(LEAST_FIELD_SIZE);
    field->setAlign(Align::Fill, Align::Centre);
    field->setLook("normal", look("field"));
    field->setLook("focus", look("fieldFocus"));
    // Rewriting the text here would disturb the typing, so numbers outside the range are just
    // passed over: with `lowest` 10, the "1" of "15" changes nothing yet.
    field->changed.connect(this, [this](const std::string&) {
        auto number = written();
        if (number && clamp(*number, lowest, highest) == *number) changed(now = *number);
    });
    field->confirmed.connect(this, [this](const std::string&) { leave(); });
    field->lostFocus.connect(this, &NumberField::leave);
    for (int way : {-1, 1}) {
        auto button = add(make<Button>());
        button->setTranslates(false);
        button->setText(way < 0 ? "-" : "+");
        // A press then leaves the focus where it is.
        button->focusable = false;
        button->pressed.connect(
            this, [this, way] { take(std::round((now + way * step) * PARTS_OF_ONE) / PARTS_OF_ONE); });
    }
    setValue(now);
}

std::string NumberField::title() const { return label->text(); }
void NumberField::setTitle(const std::string& title) { label->setText(title); }

void NumberField::setValue(double value) {
    now = kept = clamp(value, lowest, highest);
    field->setText(decimal(now));
}
void NumberField::take(double value) {
    setValue(value);
    changed(now);
}

std::optional<double> NumberField::written() const {
    // Infinite and NaN values count as no number, so they never reach clamp.
    auto value = fromText(trimmed(field->text()));
    if (!value || !value->isNumber() || !std::isfinite(value->real())) return {};
    return value->real();
}
void NumberField::leave() {
    auto number = written();
    // Copied first, because setValue overwrites the field. Typing 150 with `highest` 100 leaves
    // `now` at 15, then take(150) gives 100.
    std::string text = field->text();
    if (!number && kept != now)
        take(kept); // an unfinished number was taken while typing: restore the old value
    else if (number && *number != now)
        take(*number); // the number was outside the range: takes the nearest allowed one
    else
        setValue(now);
    // Comes last, so that handlers find the earlier number already restored.
    if (!number) refused(text);
}
