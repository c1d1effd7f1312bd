/*
 * Turns the values of looks into boxes and fonts when they are first asked for, and gathers the
 * looks of a class together with those of its base classes.
 */
#include "engine/ui/Looks.h"
#include "engine/scene/DataFile.h"
#include "engine/scene/Program.h"

const Shared<BoxStyle>& ControlLook::box() const {
    // An empty box is remembered too, so the value is read once.
    if (!madeBox) madeBox = BoxStyle::fromValue(value);
    return *madeBox;
}
const Shared<FontSettings>& ControlLook::font() const {
    if (!madeFont) madeFont = FontSettings::fromValue(value);
    return *madeFont;
}

Looks Looks::fromValue(const Value& value) {
    Looks made;
    for (auto& [name, look] : value.dict()) made.all[name.text()] = look;
    return made;
}

const Looks& Looks::ofClass(const ClassInfo& type) {
    struct Theme : Room {
        Dict file = fieldsIn("gui/theme");
        std::map<const ClassInfo*, Looks> classes;
    };
    auto& theme = Program::current->room<Theme>();
    auto [found, isNew] = theme.classes.try_emplace(&type);
    if (isNew) {
        if (auto own = theme.file.find(type.name)) found->second = fromValue(*own);
        // try_emplace keeps a look that the class has itself, so the base fills just the gaps.
        if (type.base)
            for (auto& [name, look] : ofClass(*type.base).all) found->second.all.try_emplace(name, look);
    }
    return found->second;
}
