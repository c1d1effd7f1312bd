// An achievement for doing something ten times in one run. The count is saved as a property of the team,
// which the host alone writes.
#pragma once
#include "systems/achievements/AchievementWatcher.h"

class CountWatcher : public AchievementWatcher {
    NODE(CountWatcher, AchievementWatcher)
public:
    void onEnter() override;
    void frame(double dt) override;

protected:
    virtual const std::string& teamId() const = 0;
    virtual int value() const = 0; // a number of the gadget that changes with each such deed
    virtual int counted(int before, int now) const { return now > before; } // deeds between two values

private:
    std::string key() const; // the property with the count: "achievement.condenser.use" for "CONDENSER_USE"
    int last = 0;
};
