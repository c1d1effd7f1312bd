/*
 * Triggers a hint at low health and confirms it once health rises or, for teams without sand,
 * loose sand appears. hasSand has to be set before onReady, which chooses the keys to listen to.
 */
#include "content/kolv/tutorials/RepairTutorial.h"

REGISTER(RepairTutorial, c) {
    c.field("hasSand", &RepairTutorial::hasSand).field("text", &RepairTutorial::text);
}

namespace {
constexpr int LOW_HEALTH = 400;
const std::string LOOSE_SAND_KEY = "inventory.floatingsand";
} // namespace

void RepairTutorial::onReady() {
    splitTutorialText(text, "Label1", "Label2");
    lastHealth = int(Data->ofOr(teamId(), ".kolv.health", 0).real());
    listen(teamId() + ".kolv.health");
    if (!hasSand) listen(LOOSE_SAND_KEY);
}

bool RepairTutorial::processTrigger(double) {
    return lastHealth < LOW_HEALTH && (Data->ofOr(teamId(), ".inventory.sand", 0).real() > 0) == hasSand;
}

void RepairTutorial::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    if (key == LOOSE_SAND_KEY) {
        if (newValue.real() > 0) confirm(); // sand has been found
        return;
    }
    int health = int(newValue.real());
    // A health that starts from nothing or 0 is no repair: 0 to 500 confirms nothing, 300 to 350
    // does.
    bool isNew = oldValue.isNone() || oldValue.real() == 0 || lastHealth == 0;
    if (!isNew && health > lastHealth) confirm();
    lastHealth = health;
}
