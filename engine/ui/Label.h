// Shows a text, or the translation of a key: again after each change of language, and as large as it then is.
//   Title: { class: Label, text: title.start, looks: { font: gui/fontsettings/HeadingFontSettings } }
#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/TextLayout.h"

class Label : public Control {
    NODE(Label, Control)
public:
    const std::string& text() const { return written; }
    void setText(std::string text);
    // Off for names that people gave: they are shown as they are.
    bool translates() const { return translating; }
    void setTranslates(bool on);
    std::string shownText() const;

    // Lines end where the next word would not fit. Its width is then up to its container, size or minSize.
    bool wraps() const { return wrapping; }
    void setWraps(bool on);
    void setTextAlign(Align across, Align down = Align::Centre);

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void contentChanged() override;
    virtual std::vector<TextSpan> spans() const; // of what it shows
    virtual Colour textTint() const { return {}; }
    virtual Sides padding() const { return {}; } // around the text

private:
    const TextLayout& layout() const;
    Value textAlignValue() const { return toValue(textAcross, textDown); }
    void setTextAlignValue(const Value& value);

    std::string written;
    bool translating = true, wrapping = false;
    Align textAcross = Align::Begin, textDown = Align::Centre;
    mutable TextLayout made;
    mutable uint32_t madeFor = 0; // fonts and language at that time; 0: not made
};
