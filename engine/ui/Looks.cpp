#include "engine/ui/Looks.h"
#include "engine/scene/DataFile.h"
#include "engine/scene/Program.h"

const Shared<BoxStyle>& ControlLook::box() const {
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

namespace {
struct Theme : Room {
    std::map<std::string, Looks, std::less<>> classes;
    Theme() {
        for (auto& [name, looks] : fieldsIn("gui/theme")) classes[name.text()] = Looks::fromValue(looks);
    }
};
} // namespace

const ControlLook* Looks::ofClass(const ClassInfo& type, std::string_view name) {
    auto& theme = Program::current->room<Theme>();
    for (auto info = &type; info; info = info->base)
        if (auto found = theme.classes.find(info->name); found != theme.classes.end())
            if (auto look = found->second.find(name)) return look;
    return nullptr;
}
