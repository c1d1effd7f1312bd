// A tool as `./play` opens it.
//   Bench<WaveDesigner> waves("tool/WaveDesigner/WaveDesigner");
//   waves.tool->save();
#pragma once
#include "game/SceneAlone.h"
#include "game/Services.h"
#include "tests/Game.h"

// Runs one tool in a game of its own. The scene must put a T directly under the root; `tool`
// points into that tree and isn't owned here.
template <class T> struct Bench : Game {
    explicit Bench(const std::string& scene, Files files = Files::besideProgram("kolv-tests"))
        : Game(1, std::move(files)) {
        makeServices(*this);
        REQUIRE(showAlone(scene));
        tool = root()->template child<T>();
        REQUIRE(tool);
        steps(3);
    }
    T* tool = nullptr;
};
