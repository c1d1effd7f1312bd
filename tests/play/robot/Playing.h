// The whole game from its start on, played by robots as fast as the machine goes.
//   Playing playing(program);
//   Robot robot;
//   playing.until(20 * 60, {&robot});       // or until the run is decided
#pragma once
#include "engine/scene/Program.h"
#include "tests/play/robot/Robot.h"

class Playing {
public:
    explicit Playing(Program& program);
    // Straight to the landing: of so many players on this machine, in a mine of that size.
    void startRun(const std::string& mapSize, int players = 1, const std::string& tarrowId = "tarrow1",
                  const std::string& kolvId = "kolv1", const std::string& gadgetId = "shield");
    void until(double seconds, std::initializer_list<Robot*> robots);
    void step() { program.frame(STEP); }

private:
    static constexpr int STEPS_UNTIL_STUCK = 10 * 60 * 60;
    std::string whereabouts() const;
    Program& program;
};
