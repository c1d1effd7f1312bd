/*
 * Fills the recorder with 5,000 destroyed tiles and 500 kills, then times writing them to bytes
 * and reading those bytes back.
 */
#include "systems/recorder/Recorder.h"
#include "benches/Bench.h"
#include "game/Level.h"
#include "game/Services.h"

BENCH(recorder) {
    constexpr int TILES = 5000;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    Level->teams = {"team1"};
    Recorder->startRecording();
    // Rows of 80 keep the coordinates distinct: the last tile is (39, 62).
    for (int i = 0; i < TILES; ++i) Recorder->recordTileDestroyed({i % 80, i / 80});
    for (int i = 0; i < 500; ++i) Recorder->recordMonsterKilled("walker", "team1");
    Bytes bytes;
    atMost("writing a recording of 5,000 tiles", milliseconds([&] { bytes = Recorder->toBytes(); }), "ms", 1);
    atMost("reading it", milliseconds([&] { Recorder->fromBytes(bytes); }), "ms", 1);
}
