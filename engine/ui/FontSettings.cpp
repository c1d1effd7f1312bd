/*
 * Makes font settings from a file or a dictionary and reports a changed size to the fonts. A path
 * goes through the Shelf with a function that reads its fields, and a dictionary is read directly.
 * Both ways end in read, which starts from the defaults and replaces only the fields it is given.
 */
#include "engine/ui/FontSettings.h"
#include "engine/render/Shelf.h"
#include "engine/scene/DataFile.h"
#include "engine/ui/Fonts.h"

FontSettings FontSettings::read(const Dict& fields) {
    FontSettings made;
    // These tables pair field names with pointers into `made`, so a new number or colour needs
    // only one more entry. The pointers are of use only within this call.
    std::pair<std::string_view, double*> numbers[] = {{"size", &made.height},
                                                      {"outline", &made.edge},
                                                      {"letterSpacing", &made.betweenLetters},
                                                      {"lineSpacing", &made.betweenLines}};
    std::pair<std::string_view, Colour*> colours[] = {{"colour", &made.colour},
                                                      {"outlineColour", &made.outlineColour},
                                                      {"shadowColour", &made.shadowColour}};
    for (auto& [key, value] : fields) {
        auto isKey = [&](auto& entry) { return entry.first == key.text(); };
        if (auto number = std::ranges::find_if(numbers, isKey); number != std::end(numbers))
            *number->second = value.real();
        else if (auto colour = std::ranges::find_if(colours, isKey); colour != std::end(colours))
            *colour->second = value.colour();
        else if (key.text() == "font")
            made.fontName = value.text();
        else if (key.text() == "shadow")
            made.dropped = value.vec2();
        else
            Program::current->log.error("font settings have no field " + key.text());
    }
    return made;
}

Shared<FontSettings> FontSettings::load(std::string_view path) {
    return Shelf<FontSettings>::take(path, [path] { return read(fieldsIn(path)); });
}
Shared<FontSettings> FontSettings::fromValue(const Value& value) {
    if (value.isDict()) return read(value.dict());
    // As with box styles, an empty text means no settings and gives a null pointer.
    return value.text().empty() ? Shared<FontSettings>() : load(value.text());
}

void FontSettings::setSize(double size) {
    // Controls keep their measured sizes until the fonts change, so a new height has to be noted
    // or texts would keep their old space. Setting the same size again notes nothing and spares
    // the measuring.
    if (std::exchange(height, size) != size) fonts().noteChange();
}
