#include "content/achievements/CountWatcher.h"
#include "content/gadgets/drillbot/Drillbot.h"

// Achievement: the drillbots of a team have eaten ten treats.
class DrillbotWatcher : public CountWatcher {
    NODE(DrillbotWatcher, CountWatcher)
    const std::string& teamId() const override { return as<Drillbot>(parent())->teamId(); }
    int value() const override { return as<Drillbot>(parent())->remainingBuffedHits; }
};
REGISTER(DrillbotWatcher, c) {}
