#include "content/achievements/CountWatcher.h"
#include "content/gadgets/drillbot/Drillbot.h"

// Achievement: a robot has eaten ten treats, with those that its team had counted before it came.
class DrillbotWatcher : public CountWatcher {
    NODE(DrillbotWatcher, CountWatcher)
    const std::string& teamId() const override { return as<Drillbot>(parent())->teamId(); }
    int value() const override { return as<Drillbot>(parent())->remainingBuffedHits; }
};
REGISTER(DrillbotWatcher, c) {}
