/*
 * Shows a text through a TextLayout that is kept between frames. layout() makes it anew from
 * spans() after contentChanged has set `madeFor` to 0 or when the count of Fonts has grown;
 * contentSize and draw both read it.
 */
#include "engine/ui/Label.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Translations.h"

REGISTER(Label, c) {
    c.field("text", &Label::text, &Label::setText)
        .field("translates", &Label::translates, &Label::setTranslates)
        .field("wraps", &Label::wraps, &Label::setWraps)
        .field("textAlign", &Label::textAlignValue, &Label::setTextAlignValue);
}

void Label::setText(std::string text) {
    if (written == text) return;
    written = std::move(text);
    contentChanged();
}
void Label::setTranslates(bool on) {
    if (std::exchange(translating, on) != on) contentChanged();
}
void Label::setWraps(bool on) {
    if (std::exchange(wrapping, on) != on) contentChanged();
}
// The size of the text doesn't depend on this and draw reads it each time, so contentChanged isn't
// needed.
void Label::setTextAlign(Align across, Align down) { textAcross = across, textDown = down; }
void Label::setTextAlignValue(const Value& value) {
    auto [x, y] = alignsOf(value);
    setTextAlign(x, y);
}

std::string Label::shownText() const { return translating ? translated(written) : written; }

std::vector<TextSpan> Label::spans() const {
    TextSpan all{.text = shownText(), .settings = look("font").font(), .size = ui().leastLetters(this)};
    if (hasOwnLook("colour")) all.colour = look("colour").colour();
    return {all};
}

const TextLayout& Label::layout() const {
    if (std::exchange(madeFor, fonts().changes()) != fonts().changes()) made.set(spans());
    return made;
}
void Label::contentChanged() {
    // Reset first, so that a measurement made by the base class doesn't use the old text.
    madeFor = 0;
    Super::contentChanged();
}

Vec2 Label::contentSize(double width) const {
    auto& text = layout();
    Vec2 around = padding().sum();
    if (!wrapping) return text.size() + around;
    double word = text.widestWord();
    // Not narrower than the widest word: at a width of 100 with 20 of padding and a word of 90,
    // the height is measured at 90, not 80.
    return Vec2(word, text.size(std::max(width - around.x, word)).y) + around;
}

void Label::draw(Canvas& canvas) const {
    auto shareOf = [](Align align) { return align == Align::Centre ? 0.5 : align == Align::End ? 1.0 : 0.0; };
    auto& text = layout();
    Rect room = within(area(), padding());
    double width = wrapping ? room.size.x : 0;
    // Text higher than the room starts at its top. With 50 pixels for a text of 20, Centre moves
    // it down by 15.
    double free = std::max(0.0f, room.size.y - text.size(width).y);
    room.position.y += float(free * shareOf(textDown));
    text.draw(canvas, {room.position, width, room.size.x, shareOf(textAcross)}, textTint());
}
