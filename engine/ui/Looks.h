// Named looks of controls: boxes for their states, font settings, colours and numbers such as "separation".
// gui/theme.yaml has those of each class; a control may have some of its own:
//   Start: { class: Button, text: title.start, looks: { normal: gui/panels/panel_inside, separation: 20 } }
#pragma once
#include "engine/ui/BoxStyle.h"
#include "engine/ui/FontSettings.h"
#include <map>
#include <optional>

class Look {
public:
    Look() = default;
    Look(Value value) : value(std::move(value)) {}
    Look(Shared<BoxStyle> box) : madeBox(std::move(box)) {}
    Look(Shared<FontSettings> font) : madeFont(std::move(font)) {}

    double number() const { return value.real(); }
    Colour colour() const { return value.colour(); }
    const Shared<BoxStyle>& box() const;
    const Shared<FontSettings>& font() const;

private:
    Value value; // as the file has it; a path is followed when it is first needed
    mutable std::optional<Shared<BoxStyle>> madeBox;
    mutable std::optional<Shared<FontSettings>> madeFont;
};

class Looks {
public:
    static Looks fromValue(const Value& value);
    // What gui/theme.yaml says for the class, or else for the one below it; none if nothing does.
    static const Look* ofClass(const ClassInfo& type, std::string_view name);

    const Look* find(std::string_view name) const {
        auto found = all.find(name);
        return found == all.end() ? nullptr : &found->second;
    }
    std::map<std::string, Look, std::less<>> all;
};
