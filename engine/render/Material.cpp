/*
 * Turns the fields of a material, from a file or given directly, into shader inputs, and gives
 * other code access to these as plain values. The form of a value decides the type of a new input:
 * a number, a vector, a colour, a list of colours or a texture. After that, setValue converts to
 * the type already there, whereas set replaces value and type together. Materials loaded by path
 * go through a Shelf; fields given directly build a new material.
 */
#include "engine/render/Material.h"
#include "engine/render/Shelf.h"
#include "engine/scene/DataFile.h"

namespace {
// Must keep the order of Material::Blend, as read() turns the position of a name into the enum.
constexpr std::string_view BLENDS[] = {"mix", "add", "multiply", "dodge"};

Material::Input inputOf(const Value& value) {
    if (value.isNumber() || value.isBool()) return value.isBool() ? double(bool(value)) : value.real();
    if (value.kind() == Value::Kind::Vec2 || value.kind() == Value::Kind::Vec2i) return value.vec2();
    // Must come before the test for text, which would take "#ff0000" as the path of a texture.
    if (value.kind() == Value::Kind::Colour || value.text().starts_with('#')) return value.colour();
    if (value.isText()) return Texture::load(value.text());
    List list = value.list();
    // A first entry that is no number means a list of colours. Otherwise [1, 0.5] becomes a Vec2,
    // and a list of any other length a single colour.
    if (!list.empty() && !list[0].isNumber()) return value.as<std::vector<Colour>>();
    return list.size() == 2 ? Material::Input(value.vec2()) : Material::Input(value.colour());
}

Material read(const Dict& fields) {
    Material material;
    for (auto& [key, value] : fields) {
        const std::string& name = key.text();
        if (name == "shader")
            material.shader = value.text();
        else if (name == "blend") {
            auto found = std::ranges::find(BLENDS, value.text());
            if (found == std::end(BLENDS))
                Program::current->log.error("a material can't blend by \"" + value.text() + "\"");
            else
                material.blend = Material::Blend(found - BLENDS);
        } else
            material.set(name, inputOf(value));
    }
    return material;
}
} // namespace

Shared<Material> Material::load(std::string_view path) {
    return Shelf<Material>::take(path, [path] { return read(fieldsIn(path)); });
}

Shared<Material> Material::fromValue(const Value& value) {
    if (value.isDict()) return read(value.dict());
    return value.text().empty() ? Shared<Material>() : load(value.text());
}

// An unknown name, a null texture and a view all give an empty Value, so the result alone doesn't
// tell them apart.
Value Material::value(std::string_view name) const {
    auto found = inputs.find(name);
    if (found == inputs.end()) return {};
    return std::visit(
        [](auto& input) -> Value {
            using T = std::decay_t<decltype(input)>;
            if constexpr (std::is_same_v<T, Shared<Texture>>)
                return input ? Value(input->path()) : Value();
            else if constexpr (std::is_same_v<T, Weak<View>>)
                return {};
            else
                return Value(input);
        },
        found->second);
}

void Material::setValue(std::string_view name, const Value& value) {
    auto found = inputs.find(name);
    if (found == inputs.end()) return set(name, inputOf(value));
    std::visit(
        [&](auto& input) {
            using T = std::decay_t<decltype(input)>;
            // A texture is set by its path, the counterpart of value(). An input that holds a view
            // stays as it is, since no plain value describes one.
            if constexpr (std::is_same_v<T, Shared<Texture>>)
                input = Texture::load(value.text());
            else if constexpr (!std::is_same_v<T, Weak<View>>)
                input = value.as<T>();
        },
        found->second);
}
