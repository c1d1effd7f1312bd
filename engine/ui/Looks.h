// The looks of a control by name: boxes for its states, font settings, colours and numbers such as
// "separation". gui/theme.yaml has those of each class; a control may replace some of them:
//   Quit: { class: Button, text: title.quit, looks: { normal: gui/panels/panel_inside, separation: 20 } }
#pragma once
#include "engine/ui/BoxStyle.h"
#include "engine/ui/FontSettings.h"
#include <map>
#include <optional>

class ControlLook {
public:
    ControlLook() = default;
    ControlLook(Value value) : value(std::move(value)) {}
    ControlLook(Shared<BoxStyle> box) : madeBox(std::move(box)) {}
    ControlLook(Shared<FontSettings> font) : madeFont(std::move(font)) {}

    double number() const { return value.real(); }
    Colour colour() const { return value.colour(); }
    const Shared<BoxStyle>& box() const; // empty: nothing is drawn
    Vec2 boxSize() const { return box() ? box()->size : Vec2(); }
    void drawBox(Canvas& canvas, const Rect& area) const {
        if (box()) box()->draw(canvas, area);
    }
    Sides padding() const { return box() ? box()->padding : Sides(); }
    const Shared<FontSettings>& font() const;

private:
    Value value; // the value in the file; a path is loaded when first needed
    mutable std::optional<Shared<BoxStyle>> madeBox;
    mutable std::optional<Shared<FontSettings>> madeFont;
};

class Looks {
public:
    static Looks fromValue(const Value& value);
    // The looks in gui/theme.yaml of a class and its base classes.
    static const Looks& ofClass(const ClassInfo& type);

    const ControlLook* find(std::string_view name) const {
        auto found = all.find(name);
        return found == all.end() ? nullptr : &found->second;
    }
    std::map<std::string, ControlLook, std::less<>> all;
};
