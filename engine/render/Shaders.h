// The programs of the graphics card, each compiled when something first needs it.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct Shader {
    struct Input { // as a material gives them, by name
        std::string name;
        unsigned kind;
        int place, count, unit; // the unit of a picture; -1: numbers
        float usual[4];         // where a material gives none
    };
    unsigned number = 0;
    std::vector<Input> inputs;
    int toScreen = -1, isView = -1, seconds = -1;
    bool readsBehind = false;
    bool wantsWholePicture = false; // asks for more of it than its own pixel
};

class Shaders {
public:
    // "palette" is engine/render/shaders/palette.frag, a name with folders stands for itself. A .vert beside
    // it moves the corners. What can't be compiled logs its lines and is drawn plainly.
    const Shader& get(std::string_view name);

private:
    std::string source(const std::string& path, std::vector<std::string>& files) const;
    unsigned compile(unsigned kind, const std::string& path);
    std::unique_ptr<Shader> link(const std::string& name);

    std::map<std::string, std::unique_ptr<Shader>, std::less<>> all;
};
