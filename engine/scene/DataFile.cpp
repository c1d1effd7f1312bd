/*
 * Reads the project's file and parses it as YAML; a failed read or parse is logged with the file's
 * name, a parse fault also with its line.
 */
#include "engine/scene/DataFile.h"
#include "engine/io/Yaml.h"
#include "engine/scene/Program.h"

Dict fieldsIn(std::string_view path) {
    std::string name = std::string(path) + ".yaml";
    auto text = Program::current->settings.files.game.readText(name);
    TextFault fault;
    Value fields = text ? fromYaml(*text, &fault) : Value();
    if (!text) Program::current->log.error("there is no file " + name);
    if (fault.line)
        Program::current->log.error(name + ":" + std::to_string(fault.line) + ": " + fault.message);
    return fields.dict();
}
