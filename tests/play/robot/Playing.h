// Plays the whole game with robots, from the title on, as fast as the machine can.
//   Playing playing(program);
//   Robot robot;
//   playing.until(20 * 60, {&robot});       // or until the run is decided
#pragma once
#include "engine/scene/Program.h"
#include "tests/play/robot/Robot.h"

// The choices of the players in the hall.
struct RunSetup {
    std::string mine = "regular-small";
    int players = 1; // players at this machine
    std::string tarrowId = "tarrow1", kolvId = "kolv1", gadgetId = "shield";
    std::string worldId; // "": any unlocked land
    int difficulty = 0;
};

class Playing {
public:
    explicit Playing(Program& program);
    void startRun(const RunSetup& setup); // starts a run without a visit to the hall
    void startRun(const std::string& mine, int players = 1, const std::string& tarrowId = "tarrow1",
                  const std::string& kolvId = "kolv1", const std::string& gadgetId = "shield") {
        startRun({mine, players, tarrowId, kolvId, gadgetId});
    }
    void until(double seconds, const std::vector<Robot*>& robots);
    void step() { program.frame(STEP); }

private:
    static constexpr int STEPS_UNTIL_STUCK = 10 * 60 * 60;
    std::string whereabouts() const;
    Program& program;
};
