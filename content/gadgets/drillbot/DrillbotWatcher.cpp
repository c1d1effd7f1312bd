#include "content/achievements/CountWatcher.h"
#include "content/gadgets/drillbot/Drillbot.h"

// Achievement: robots of the team have eaten ten treats.
class DrillbotWatcher : public CountWatcher {
    NODE(DrillbotWatcher, CountWatcher)
    const std::string& teamId() const override { return as<Drillbot>(parent())->teamId(); }
    int value() const override { return as<Drillbot>(parent())->remainingBuffedHits; }
};
REGISTER(DrillbotWatcher, c) {}
