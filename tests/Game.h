// A program without window and sound device, stepped by hand.
//   Game game;
//   game.press("tarrow1_pickup");
//   game.steps(60);
#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Program.h"
#include <doctest/doctest.h>

// The project with some of its files replaced: projectWith("data", {{"upgrades.yaml", text}}).
Files projectWith(std::string_view name, std::initializer_list<std::pair<std::string, std::string>> files);

// The same, with a new player's folder unless it has one of its own.
Files withNewPlayer(Files files);

inline namespace tests { // the game has a class of this name as well
class Game : public Program {
public:
    explicit Game(uint64_t seed = 1, Files files = Files::besideProgram("kolv-tests"))
        : Program({.files = withNewPlayer(std::move(files)), .seed = seed}) {
        log.listen([this](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error) errors.emplace_back(line);
        });
    }
    // A test fails on an error line that it did not expect: it takes those it did.
    ~Game() {
        for (auto& line : errors) FAIL_CHECK("not expected: " << line);
    }
    std::vector<std::string> takeErrors() { return std::exchange(errors, {}); }

    void steps(int count) {
        while (count-- > 0) frame(STEP);
    }
    void seconds(double time) { steps(int(time / STEP + 0.5)); }

    // They arrive with the next frame. Device 0 is keyboard and mouse, n + 1 pad n.
    void press(std::string_view action, int device = 0) { room<Input>().press(action, device); }
    void release(std::string_view action, int device = 0) { room<Input>().release(action, device); }
    void tap(std::string_view action, int device = 0) { press(action, device), release(action, device); }

    std::vector<std::string> errors;
};
} // namespace tests
