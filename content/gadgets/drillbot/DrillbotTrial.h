// A piece of mine with a robot to steer.
//   ./play content/gadgets/drillbot/DrillbotTrial
#pragma once
#include "content/tarrow/TarrowTrial.h"

class Drillbot;

class DrillbotTrial : public TarrowTrial {
    NODE(DrillbotTrial, TarrowTrial)
public:
    Weak<Drillbot> drillbot;
    void onReady() override;
};
