/*
 * Builds particle settings from the fields of a file or a scene. A table leads from the name of a
 * field to a function that writes one member, and the overload of read() for that member's type
 * decides which forms the value may take. Unknown fields and names are logged and skipped, so the
 * other settings still apply. Spots can also come from a picture, through setSpots.
 */
#include "engine/render/ParticleSettings.h"
#include "engine/core/CurveForms.h"
#include "engine/core/TextForm.h"
#include "engine/render/Image.h"
#include "engine/render/Shelf.h"
#include "engine/scene/DataFile.h"

namespace {
using Settings = ParticleSettings;
using Between = Settings::Between;

// SHAPES and FRAMES must keep the order of their enums, as readName casts the position of a name
// to the enum.
constexpr std::string_view SHAPES[] = {"point", "box", "ring", "disc", "spots"};
constexpr std::string_view FRAMES[] = {"first", "any", "life"};

template <class T> void read(T& to, const Value& value) { to = value.as<T>(); }
// [80, 160] gives the range from 80 to 160; a plain 5 gives 5 for both ends.
void read(Between& to, const Value& value) {
    List ends = value.list();
    to = ends.size() == 2 ? Between{ends[0].real(), ends[1].real()} : Between{value.real(), value.real()};
}
void read(ValueCurve& to, const Value& value) { to = FileForm<ValueCurve>::read(value); }
void read(Gradient& to, const Value& value) { to = FileForm<Gradient>::read(value); }
void read(std::vector<Settings::Spot>& to, const Value& value) { // [x, y] or [x, y, direction x, direction y]
    for (auto& entry : value.list()) {
        auto numbers = entry.as<std::vector<double>>();
        // Fills up missing numbers with 0: [3, 5] gets the direction (0, 0), which makes bear()
        // use the direction of the settings.
        numbers.resize(4);
        to.push_back({{numbers[0], numbers[1]}, {numbers[2], numbers[3]}, {}});
    }
}
template <class E, size_t N> void readName(E& to, const Value& value, const std::string_view (&names)[N]) {
    auto found = std::ranges::find(names, value.text());
    if (found == std::end(names))
        Program::current->log.error("particles know no \"" + value.text() + "\"");
    else
        to = E(found - names);
}
void read(Settings::Shape& to, const Value& value) { readName(to, value, SHAPES); }
void read(Settings::Frame& to, const Value& value) { readName(to, value, FRAMES); }

// The overloads of read() must stand above this template. One declared further down can be
// overlooked, and the general conversion would silently take its place.
template <auto MEMBER> void set(Settings& settings, const Value& value) { read(settings.*MEMBER, value); }

// A new member of the settings needs an entry here before files can set it.
const std::map<std::string_view, void (*)(Settings&, const Value&)> FIELDS{
    {"shape", set<&Settings::shape>},
    {"centre", set<&Settings::centre>},
    {"extents", set<&Settings::extents>},
    {"radius", set<&Settings::radius>},
    {"innerRadius", set<&Settings::innerRadius>},
    {"spots", set<&Settings::spots>},
    {"direction", set<&Settings::direction>},
    {"spread", set<&Settings::spread>},
    {"speed", set<&Settings::speed>},
    {"gravity", set<&Settings::gravity>},
    {"damping", set<&Settings::damping>},
    {"radial", set<&Settings::radial>},
    {"tangential", set<&Settings::tangential>},
    {"lifeSpread", set<&Settings::lifeSpread>},
    {"angle", set<&Settings::angle>},
    {"spin", set<&Settings::spin>},
    {"scale", set<&Settings::scale>},
    {"scaleCurve", set<&Settings::scaleCurve>},
    {"colour", set<&Settings::colour>},
    {"ramp", set<&Settings::ramp>},
    {"frame", set<&Settings::frame>},
};

Settings readAll(const Dict& fields) {
    Settings settings;
    for (auto& [key, value] : fields) {
        auto field = FIELDS.find(key.text());
        if (field == FIELDS.end())
            Program::current->log.error("particles have no setting " + toText(key));
        else
            field->second(settings, value);
    }
    return settings;
}
} // namespace

Shared<ParticleSettings> ParticleSettings::load(std::string_view path) {
    return Shelf<ParticleSettings>::take(path, [path] { return readAll(fieldsIn(path)); });
}
Shared<ParticleSettings> ParticleSettings::fromValue(const Value& value) {
    // Fields given directly make new settings for this caller, while a path leads to those on the
    // shelf.
    return value.isText() ? load(value.text()) : readAll(value.dict());
}

void ParticleSettings::setSpots(const Image& image, const Recti& part, bool flipped) {
    shape = Shape::Spots;
    spots.clear();
    Vec2i middle = part.size / 2;
    for (int x = 0; x < part.size.x; ++x)
        for (int y = 0; y < part.size.y; ++y) {
            Colour colour = image.pixel(part.position.x + x, part.position.y + y);
            // Positions count from the middle: in a part 16 pixels wide they run from -8 to 7, or
            // from 8 to -7 if flipped.
            int across = x - middle.x;
            // Fully transparent pixels give no spot, so the list may even stay empty; bear() then
            // starts particles at the centre.
            if (colour.a > 0) spots.push_back({Vec2(flipped ? -across : across, y - middle.y), {}, colour});
        }
}
