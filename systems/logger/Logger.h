// Writes the game's messages to the log, with their source ("Data.apply") and data as JSON.
#pragma once
#include "engine/scene/Service.h"

class LoggerService : public Node {
    NODE(LoggerService, Node)
public:
    void info(std::string_view message, std::string_view source = "", const Value& data = {}) const;
    void warn(std::string_view message, std::string_view source = "", const Value& data = {}) const;
    void error(std::string_view message, std::string_view source = "", const Value& data = {}) const;
};

inline Service<LoggerService> Logger;
