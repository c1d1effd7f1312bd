/*
 * Changes an upgrade's record by its own rules, which count repeats down or alter prices and
 * effects. Rules run in list order, so a later one works on the price that an earlier one left.
 */
#include "game/RepeatRules.h"
#include <cmath>

void applyRepeatRules(Upgrade& record) {
    for (auto& rule : record.repeatable) {
        if (rule.keyClass == "times")
            rule.value = rule.value - 1;
        else if (rule.keyClass == "cost" || rule.keyClass == "maxcost") {
            // A resource without a price so far starts at 0. A "maxcost" of 10 turns 12 into 10.
            int* known = record.costOf(rule.keyName);
            int& cost = known ? *known : record.cost.emplace_back(rule.keyName, 0).second;
            cost = rule.keyClass == "cost" ? int(std::round(rule.getChangedValue(cost).real()))
                                           : std::min(cost, rule.value.as<int>());
        } else if (rule.keyClass == "property")
            for (auto& change : record.propertychanges)
                if (change.key.ends_with(rule.keyName)) {
                    Value changed = rule.getChangedValue(change.value);
                    // Whole values stay whole: 3 changed to 4.5 is stored as 5.
                    change.value = change.value.isWhole() ? Value(std::llround(changed.real())) : changed;
                }
    }
}

bool isSoldOut(const Upgrade& record) {
    // Without a "times" rule the upgrade is never sold out.
    auto times = std::ranges::find(record.repeatable, "times", &PropertyChange::keyClass);
    return times != record.repeatable.end() && times->value.real() <= 0;
}
