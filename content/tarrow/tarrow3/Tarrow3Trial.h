// A trial course for jumpers, one behind the other. Entries of the flight may also press a key and use a
// tool: [seconds, x, y, jump, "throw", "star", "send", "hook" or "let go"], where it steers.
//   ./look content/tarrow/tarrow3/Tarrow3Trial --at 4
#pragma once
#include "content/tarrow/TarrowTrial.h"

class Tarrow3Trial : public TarrowTrial {
    NODE(Tarrow3Trial, TarrowTrial)
public:
    int players = 1;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    void steer(Tarrow& tarrow, const List& leg) override;

private:
    std::vector<Weak<Tarrow>> followers;
    // The tool that each jumper used last: it is used once, though its entry holds for many steps.
    std::map<std::string, std::string> deeds;
};
