// A course for climbers, one behind the other. The flight's legs may press a key, too: [seconds, x, y, jump].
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
};
