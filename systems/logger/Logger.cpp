/*
 * Joins source, message and data into one text and passes it to the program's log, at the level of
 * the method that was called.
 */
#include "systems/logger/Logger.h"
#include "engine/io/Json.h"

REGISTER(LoggerService, c) {}

namespace {
std::string line(std::string_view message, std::string_view source, const Value& data, bool always) {
    std::string text;
    if (!source.empty()) text.append(source).append(": ");
    text.append(message);
    // Warnings and errors have the label even without data: "lost" from "Data.apply" becomes
    // "Data.apply: lost Data: ". Infos leave it out then.
    if (always || data) text += " Data: ";
    if (data) text += toJson(data, JsonLook::Sorted);
    return text;
}
} // namespace

void LoggerService::info(std::string_view message, std::string_view source, const Value& data) const {
    Program::current->log.info(line(message, source, data, false));
}
void LoggerService::warn(std::string_view message, std::string_view source, const Value& data) const {
    Program::current->log.warn(line(message, source, data, true));
}
void LoggerService::error(std::string_view message, std::string_view source, const Value& data) const {
    Program::current->log.error(line(message, source, data, true));
}
