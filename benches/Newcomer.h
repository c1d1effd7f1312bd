// A program that prints no log, with a new player's folder, so that it finds no progress and no saves of
// earlier runs.
#pragma once
#include "engine/scene/Program.h"
#include <filesystem>

struct Newcomer {
    std::string path = std::filesystem::temp_directory_path() / "kolv-bench-XXXXXX";
    Newcomer() {
        if (!mkdtemp(path.data())) throw std::runtime_error("no folder for a player");
    }
    ~Newcomer() { std::filesystem::remove_all(path); }
    Files files() const {
        Files files = Files::besideProgram("kolv-benches");
        files.player = Folder(path);
        return files;
    }
};
struct Silent : private Newcomer, Program {
    explicit Silent(uint64_t seed, bool window = false)
        : Program({.files = Newcomer::files(), .window = window, .seed = seed}) {
        log.listen([](Log::Level, std::string_view) {}, true);
    }
};
