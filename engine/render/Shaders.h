// The shaders, programs of the graphics card. Each is compiled when first needed.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct Shader {
    struct Input { // an input that a material can set by name
        std::string name;
        unsigned kind;
        int place, count, unit; // unit: texture unit; -1 for numbers
        float usual[4];         // used if the material doesn't set it
    };
    unsigned number = 0;
    std::vector<Input> inputs;
    int toScreen = -1, isView = -1, seconds = -1; // places of inputs that the renderer sets; -1: not there
    bool readsBehind = false;
    bool isCoarse = false, isOpaque = false; // see common.glsl
    bool wantsWholePicture = false;          // true: its pictures can't lie in an atlas
};

class Shaders {
public:
    // "palette" means engine/render/shaders/palette.frag; a name with folders is a path in the project. A
    // .vert file beside it moves the corners. A shader with errors is logged, and the plain one replaces it.
    const Shader& get(std::string_view name);

private:
    std::string source(const std::string& path, std::vector<std::string>& files) const;
    unsigned compile(unsigned kind, const std::string& path);
    std::unique_ptr<Shader> link(const std::string& name);

    std::map<std::string, std::unique_ptr<Shader>, std::less<>> all;
};
