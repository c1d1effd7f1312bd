// How a node is drawn: a shader, its inputs, and how the result mixes with the picture behind it.
#pragma once
#include "engine/render/Texture.h"
#include <map>

class View;

class Material {
public:
    enum class Blend : uint8_t { Mix, Add, Multiply, Dodge };
    using Input = std::variant<double, Vec2, Colour, std::vector<Colour>, Shared<Texture>, Weak<View>>;

    // Loads a file once; nodes with the same path share it: "systems/style/materials/sprite_palette".
    //   shader: palette          # engine/render/shaders/palette.frag or a path in the project
    //   palette: systems/style/palettes/palette_1_1
    //   strength: 0.5
    static Shared<Material> load(std::string_view path);
    static Shared<Material> fromValue(const Value& value); // the path of a file, or its fields

    std::string shader; // empty: the picture is drawn unchanged
    Blend blend = Blend::Mix;

    bool hasInput(std::string_view name) const { return find(name); }
    const Input* find(std::string_view name) const {
        auto found = inputs.find(name);
        return found == inputs.end() ? nullptr : &found->second;
    }
    void set(std::string_view name, Input value) {
        auto known = inputs.find(name); // called each frame: a known name needs no new std::string
        known == inputs.end() ? void(inputs.emplace(name, std::move(value)))
                              : void(known->second = std::move(value));
    }
    template <class T> T get(std::string_view name) const {
        auto input = find(name);
        auto value = input ? std::get_if<T>(input) : nullptr;
        return value ? *value : T();
    }

    // The inputs as plain values for scenes and tweens; a texture is its path. Inputs keep their type.
    Value value(std::string_view name) const;
    void setValue(std::string_view name, const Value& value);

    std::map<std::string, Input, std::less<>> inputs;
};
