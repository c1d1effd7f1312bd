/*
 * Reads a YAML file into named fields, and logs its name and a line if the file is missing or
 * holds something other than fields.
 */
#include "engine/render/Shelf.h"
#include "engine/io/Yaml.h"

Dict fieldsIn(std::string_view path) {
    auto& program = *Program::current;
    std::string name = std::string(path) + ".yaml";
    auto text = program.settings.files.game.readText(name);
    TextFault fault{.line = 1, .message = text ? "fields by name are wanted" : "there is no such file"};
    Value fields = text ? fromYaml(*text, &fault) : Value();
    if (!fields.isDict()) program.log.error(name + ":" + std::to_string(fault.line) + ": " + fault.message);
    return fields.dict();
}
