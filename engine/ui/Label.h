// Shows a text, or the translation of a key. It follows changes of the language and adapts its size.
//   Title: { class: Label, text: title.news, looks: { font: gui/fontsettings/HeadingFontSettings } }
#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/TextLayout.h"

class Label : public Control {
    NODE(Label, Control)
public:
    const std::string& text() const { return written; }
    void setText(std::string text);
    // Whether the text may be the key of a translation. Switch this off for names typed by players, which may
    // look like a key.
    bool translates() const { return translating; }
    void setTranslates(bool on);
    std::string shownText() const;

    // Whether long lines are broken between words. If so, set a width by a container, size or minSize.
    bool wraps() const { return wrapping; }
    void setWraps(bool on);
    void setTextAlign(Align across, Align down = Align::Centre);

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void contentChanged() override;
    virtual std::vector<TextSpan> spans() const; // the text in parts with one look each
    virtual Colour textTint() const { return {}; }
    virtual Sides padding() const { return {}; } // space around the text

private:
    const TextLayout& layout() const;
    Value textAlignValue() const { return toValue(textAcross, textDown); }
    void setTextAlignValue(const Value& value);

    std::string written;
    bool translating = true, wrapping = false;
    Align textAcross = Align::Begin, textDown = Align::Centre;
    mutable TextLayout made;
    mutable uint32_t madeFor = 0; // Fonts::changes when the layout was made; 0: not made yet
};
