// Watches its parent node until an achievement is earned. Each achievement that needs watching has a derived
// class, and a scene with its name: content/achievements/Achievement_MINE_ALL.
#pragma once
#include "systems/data/Data.h"

class AchievementWatcher : public Node, public PropertyListener {
    NODE(AchievementWatcher, Node)
public:
    std::string id;
    void propertyChanged(const std::string&, const Value&, const Value&) override {}

protected:
    void trigger(); // unlocks the achievement and ends the watcher
};
