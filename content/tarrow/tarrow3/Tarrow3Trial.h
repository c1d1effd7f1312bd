// A TarrowTrial for several jumpers, who follow one another. An entry of its field `flight`, such as
// [2.4, -1, -0.3, true, "star"], may also press the jump key and use a tool: "throw", "star", "send", "hook"
// or "let go".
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
    // The tool that each player's jumper used last. An entry of `flight` holds for many steps, but its tool
    // is used only once.
    std::map<std::string, std::string> deeds;
};
