// Waits below the thing that an achievement is about until it is earned. Each has a scene of its own, named after
// its achievement, and ends with its parent at the latest.
#pragma once
#include "systems/data/Data.h"

class AchievementWatcher : public Node, public PropertyListener {
    NODE(AchievementWatcher, Node)
public:
    std::string id;
    void propertyChanged(const std::string&, const Value&, const Value&) override {}

protected:
    void trigger(); // once: it is over then
};
