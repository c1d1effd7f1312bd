// Font, size and colours of texts. Many labels share one file: a change shows on all of them at once.
//
//   # fields of a file such as gui/fontsettings/NumbersFontSettings.yaml
//   font: pixel               # from gui/fonts/fonts.yaml
//   size: 32
//   colour: "#ffd4a3"
//   outline: 3
//   outlineColour: "#2a2233"
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/math/Colour.h"

class FontSettings {
public:
    static Shared<FontSettings> load(std::string_view path);   // "gui/fontsettings/NumbersFontSettings"
    static Shared<FontSettings> fromValue(const Value& value); // the path of a file, or its fields

    Colour colour;
    Colour outlineColour = Colour::BLACK;
    Colour shadowColour{0, 0, 0, 0.6};

    const std::string& font() const { return fontName; }
    double size() const { return height; } // in pixels
    double outline() const { return edge; }
    double letterSpacing() const { return betweenLetters; }
    double lineSpacing() const { return betweenLines; }
    Vec2 shadow() const { return dropped; } // distance in pixels; zero: no shadow
    void setSize(double size);

private:
    static FontSettings read(const Dict& fields);
    std::string fontName = "main";
    double height = 24, edge = 0, betweenLetters = 0, betweenLines = 0;
    Vec2 dropped;
};
