// A program without window and sound device, stepped by hand.
//   Game game;
//   game.press("tarrow1_pickup");
//   game.steps(60);
#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Program.h"
#include <doctest/doctest.h>

// Failed assertions show lists of texts, one text a line.
template <> struct doctest::StringMaker<std::vector<std::string>> {
    static String convert(const std::vector<std::string>& list) {
        std::string all = "{";
        for (auto& text : list) all += "\n  \"" + text + "\"";
        return String((all + "}").c_str());
    }
};

// The project with some files replaced: projectWith("data", {{"upgrades.yaml", text}}).
Files projectWith(std::string_view name, std::initializer_list<std::pair<std::string, std::string>> files);

// Replaces the usual player's folder by a new and empty one. Leaves a folder that the test has chosen.
Files withNewPlayer(Files files);

inline namespace tests { // keeps this Game apart from the game's own class of that name
class Game : public Program {
public:
    explicit Game(uint64_t seed = 1, Files files = Files::besideProgram("kolv-tests"))
        : Program({.files = withNewPlayer(std::move(files)), .seed = seed}) {
        log.listen([this](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error) errors.emplace_back(line);
        });
    }
    // Each line that is left in `errors` fails the test. Use `takeErrors` for errors that the test expects.
    ~Game() {
        for (auto& line : errors) FAIL_CHECK("not expected: " << line);
    }
    std::vector<std::string> takeErrors() { return std::exchange(errors, {}); }

    void steps(int count) {
        while (count-- > 0) frame(STEP);
    }
    void seconds(double time) { steps(int(time / STEP + 0.5)); }

    // Keys arrive with the next frame. Device 0 is keyboard and mouse, device n + 1 is pad n.
    void press(std::string_view action, int device = 0) { room<Input>().press(action, device); }
    void release(std::string_view action, int device = 0) { room<Input>().release(action, device); }
    void tap(std::string_view action, int device = 0) { press(action, device), release(action, device); }

    std::vector<std::string> errors;
};
} // namespace tests
