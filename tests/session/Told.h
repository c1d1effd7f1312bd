// Collects the lines that a program writes into its log from now on.
//   Told told(session[0]);
//   CHECK(told.count("turned away") == 1);
#pragma once
#include "tests/Game.h"
#include <algorithm>
#include <memory>

class Told {
public:
    explicit Told(Game& game) {
        game.log.listen([&game, lines = lines](Log::Level level, std::string_view line) {
            lines->emplace_back(line);
            if (level == Log::Level::Error) game.errors.emplace_back(line);
        });
    }
    int64_t count(std::string_view part) const {
        return std::ranges::count_if(*lines, [part](auto& line) { return line.find(part) != line.npos; });
    }

private:
    std::shared_ptr<std::vector<std::string>> lines = std::make_shared<std::vector<std::string>>();
};
