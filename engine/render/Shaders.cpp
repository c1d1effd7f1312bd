/*
 * Builds shader programs from text files when they are first asked for, and keeps them by name.
 * `get` looks among the finished ones and otherwise calls `link`, which has `compile` make both
 * stages; `source` supplies their text with the included files put in. `link` then reads from the
 * text how the shader has to be drawn, and asks the driver for its inputs. An OpenGL context has
 * to be current when a new shader is made.
 */
#include "engine/render/Shaders.h"
#include "engine/scene/Program.h"
#include <epoxy/gl.h>

namespace {
const std::string FOLDER = "engine/render/shaders/";
// First texture unit for materials; 0 has the node's texture, 1 the picture behind it.
constexpr int FIRST_MATERIAL_UNIT = 2;

std::string messageOf(unsigned object, auto getNumber, auto getText) {
    int length = 0;
    // The length counts the closing zero. Returning through `c_str` cuts the text there.
    getNumber(object, GL_INFO_LOG_LENGTH, &length);
    std::string text(size_t(std::max(length, 1)), ' ');
    getText(object, length, nullptr, text.data());
    return text.c_str();
}
} // namespace

const Shader& Shaders::get(std::string_view name) {
    if (name.empty()) name = "plain";
    auto found = all.find(name);
    if (found != all.end()) return found->second ? *found->second : get("plain");
    auto made = link(std::string(name));
    bool works = bool(made);
    // A failure is stored too, as null, so that a faulty shader isn't compiled and logged again at
    // each use.
    all.emplace(name, std::move(made));
    if (works || name != "plain") return get(name);
    static const Shader NOTHING; // even the plain shader has failed: nothing is drawn
    return NOTHING;
}

// The shader's source with all included files. The compiler reports a fault in file n as "n(line)".
std::string Shaders::source(const std::string& path, std::vector<std::string>& files) const {
    auto text = Program::current->settings.files.game.readText(path);
    if (!text) {
        Program::current->log.error("there is no shader " + path);
        return "";
    }
    // A file's number is its index in `files`. It is added before its includes are read, so the
    // outermost file gets 0.
    std::string file = std::to_string(files.size());
    files.push_back(path);
    std::string whole = "#line 1 " + file + "\n";
    int line = 1;
    for (size_t at = 0; at < text->size(); ++line) {
        // The last line may lack a line break; `find` then gives `npos`, and the text's size takes
        // its place.
        size_t end = std::min(text->find('\n', at), text->size());
        std::string_view one = std::string_view(*text).substr(at, end - at);
        at = end + 1;
        one = one.substr(0, one.find("//"));
        if (one.starts_with("#include \"")) {
            // The path starts after the 10 characters up to the first quote: in #include
            // "noise.glsl" the last quote is at 20, which leaves 10 characters.
            std::string included(one.substr(10, one.rfind('"') - 10));
            whole += source(included.find('/') == included.npos ? FOLDER + included : included, files);
            whole += "#line " + std::to_string(line + 1) + " " + file + "\n";
        } else
            whole.append(one).push_back('\n');
    }
    return whole;
}

unsigned Shaders::compile(unsigned kind, const std::string& path) {
    std::vector<std::string> files;
    // Read before common.glsl so that the shader itself is file 0, though its text comes last. The
    // define has to stand before the common code, which could not test it otherwise.
    std::string own = source(path, files);
    std::string text = "#version 330 core\n";
    if (own.find("void main()") != own.npos) text += "#define OWN_MAIN\n";
    if (kind == GL_FRAGMENT_SHADER) text += source(FOLDER + "common.glsl", files);
    text += own;

    unsigned shader = glCreateShader(kind);
    const char* lines = text.c_str();
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    int works = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (works) return shader;
    std::string message = path + ": " + messageOf(shader, glGetShaderiv, glGetShaderInfoLog);
    // Lists which number stands for which file; file 0 is the path that opens the message.
    for (size_t i = 1; i < files.size(); ++i) message += "  " + std::to_string(i) + ": " + files[i];
    Program::current->log.error(message);
    glDeleteShader(shader);
    return 0;
}

std::unique_ptr<Shader> Shaders::link(const std::string& name) {
    std::string path = name.find('/') == name.npos ? FOLDER + name : name;
    bool bends = Program::current->settings.files.game.exists(path + ".vert");
    unsigned corners = compile(GL_VERTEX_SHADER, bends ? path + ".vert" : FOLDER + "corners.vert");
    unsigned pixels = compile(GL_FRAGMENT_SHADER, path + ".frag");
    if (!corners || !pixels) return nullptr;

    auto shader = std::make_unique<Shader>();
    std::vector<std::string> files;
    // Looks for plain runs of characters, so "uv" within a longer word counts as well. Included
    // files are searched too, but not common.glsl, which `compile` adds by itself.
    std::string own = source(path + ".frag", files);
    // Words in a shader's code tell how it has to be drawn. `source` has removed the comments.
    shader->wantsWholePicture = bends || own.find("uv") != own.npos || own.find("picture") != own.npos;
    shader->isCoarse = own.find("#pragma coarse") != own.npos;
    shader->isOpaque = own.find("#pragma opaque") != own.npos;
    shader->number = glCreateProgram();
    for (unsigned part : {corners, pixels}) {
        glAttachShader(shader->number, part);
        // An attached shader is just marked here and goes away together with the program.
        glDeleteShader(part);
    }
    glLinkProgram(shader->number);
    int works = 0, count = 0;
    glGetProgramiv(shader->number, GL_LINK_STATUS, &works);
    if (!works) {
        Program::current->log.error(path + ": " +
                                    messageOf(shader->number, glGetProgramiv, glGetProgramInfoLog));
        return nullptr;
    }

    // The calls of `glUniform1i` below act on the program in use.
    glUseProgram(shader->number);
    glGetProgramiv(shader->number, GL_ACTIVE_UNIFORMS, &count);
    int unit = FIRST_MATERIAL_UNIT;
    for (unsigned i = 0; i < unsigned(count); ++i) {
        char text[128];
        int length = 0, size = 0;
        unsigned kind = 0;
        glGetActiveUniform(shader->number, i, sizeof text, &length, &size, &kind, text);
        std::string_view input(text, size_t(length));
        // The driver reports an array by its first element, such as "tones[0]", while materials
        // name it "tones".
        if (input.ends_with("[0]")) input.remove_suffix(3);
        int place = glGetUniformLocation(shader->number, text);
        if (input == "toScreen")
            shader->toScreen = place;
        else if (input == "isView")
            shader->isView = place;
        else if (input == "seconds")
            shader->seconds = place;
        else if (input == "behind")
            shader->readsBehind = true, glUniform1i(place, 1);
        else if (input != "picture") {
            // What is left belongs to the material. Two textures get units 2 and 3; for numbers,
            // the value after linking is kept, which is the one given in the shader or else zero.
            // "picture" needs no entry, as samplers start at unit 0.
            auto& made = shader->inputs.emplace_back(std::string(input), kind, place, size, -1);
            if (kind == GL_SAMPLER_2D)
                glUniform1i(place, made.unit = unit++);
            else
                glGetUniformfv(shader->number, place, made.usual);
        }
    }
    return shader;
}
