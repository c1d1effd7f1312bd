/*
 * Turns the property changes of an upgrade into translated rows with a value before and after.
 * `rowsOf` gathers the changes of the branch that the upgrade belongs to, drops the hidden ones,
 * lays the upgrade's own changes over them and takes the numbers from `getPropertyValue`.
 * Purchases and values are looked up during the call, so the rows fit the state of that moment and
 * go stale with the next purchase. The object keeps a reference to the `techs` of a track and must
 * not outlive them.
 */
#include "content/techtree/TechTexts.h"
#include "content/techtree/Pattern.h"
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

int repetitionsLeft(const Upgrade& record) {
    auto times = std::ranges::find(record.repeatable, "times", &PropertyChange::keyClass);
    return times == record.repeatable.end() ? -1 : int(times->value.real());
}
// The list has to be checked first: `repetitionsLeft` gives -1 for an empty list too, which would
// make a one-time upgrade count as endlessly repeatable.
bool isRepeatable(const Upgrade& record) {
    return !record.repeatable.empty() && repetitionsLeft(record) != 0;
}

namespace {
const Upgrade* recordOf(std::string_view id) {
    auto found = GameWorld->upgrades.find(id);
    return found ? found->get() : nullptr;
}
bool isBought(const std::string& id) { return holds(GameWorld->boughtUpgrades, id); }

const PropertyChange* changeOf(const Upgrade& record, const std::string& key) {
    auto found = std::ranges::find(record.propertychanges, key, &PropertyChange::key);
    return found == record.propertychanges.end() ? nullptr : &*found;
}
} // namespace

// ---- the list of properties ----

// The upgrades in the first column after the root from which lines lead to this one. For an upgrade in that
// column: itself.
Ids TechTexts::getAncestors(const std::string& id) const {
    auto record = recordOf(id);
    if (!record || record->predecessors.empty()) return {};
    if (record->tier == 1) return {id};
    Ids found;
    for (auto& before : record->predecessors)
        for (auto& ancestor : record->tier == 2  ? Ids{before}
                              : recordOf(before) ? getAncestors(before)
                                                 : Ids())
            if (!holds(found, ancestor)) found.push_back(ancestor);
    return found;
}

// Walks down from the given upgrades through `children`. The children come first, so a change
// closer to the ancestor replaces one with the same key from further down; between ancestors the
// later one wins. Changes of repeatable upgrades are left out, but their children are still
// visited. An id that isn't in `techs` ends its branch.
void TechTexts::getCoreProperties(const Ids& ancestors, Changes& found) const {
    for (auto& id : ancestors) {
        auto tech = techs.find(id);
        auto record = recordOf(id);
        if (tech == techs.end()) continue;
        getCoreProperties(tech->second.children, found);
        if (!record || !record->repeatable.empty()) continue;
        for (auto& change : record->propertychanges)
            if (!change.hidden) found.insert_or_assign(change.key, change);
    }
}

bool TechTexts::isHidden(const std::string& id, const std::string& key) const {
    auto record = recordOf(id);
    if (!record) return false;
    if (auto own = changeOf(*record, key)) return own->hidden;
    if (record->tier == 0) return false;
    // Without an entry of its own the predecessors decide: one path on which the property is
    // visible is enough to show it.
    return std::ranges::all_of(record->predecessors, [&](auto& before) { return isHidden(before, key); });
}

// ---- values of the properties ----

Value TechTexts::current(const std::string& key) const {
    return Data->ofOr(Utils::getFullUpgradeId(key, teamId, playerId), 0);
}

// The value of a property before and after an upgrade. For upgrades on a path that hasn't been bought yet, it
// assumes that all earlier ones have been bought.
TechTexts::Values TechTexts::getPropertyValue(const std::string& key, const std::string& id) const {
    auto record = recordOf(id);
    if (record && record->repeatable.empty() && (isBought(id) || record->predecessors.empty()))
        return {{}, current(key)};
    if (!record || record->predecessors.empty()) {
        Logger->error("invalid state of property, can't find before and after values",
                      "TechTreePopup.getPropertyValue",
                      Dict{{"propertyKey", key}, {"techId", id}, {"depth", 0}});
        return {"error", "error"};
    }
    // One bought predecessor is enough to start from the present value. Otherwise the path through
    // the first predecessor is followed back until something bought or a root is met. With a
    // present value of 10 and two unbought upgrades in a row that add 5 each, the first gives 10
    // and 15, the second 15 and 20.
    auto bought = std::ranges::find_if(record->predecessors, isBought);
    Value before = bought != record->predecessors.end()
                       ? current(key)
                       : getPropertyValue(key, record->predecessors[0]).after;
    Value after = before;
    for (auto& change : record->propertychanges)
        if (change.key == key) after = change.getChangedValue(after);
    return {before, after};
}

std::vector<PropertyRow> TechTexts::rowsOf(const std::string& id) const {
    auto record = recordOf(id);
    if (!record) return {};
    Changes changes;
    getCoreProperties(getAncestors(id), changes);
    // The branch is filtered before the own changes go in, as those are checked by their own flag
    // and must replace the branch's entry for the same key.
    std::erase_if(changes, [&](auto& entry) { return isHidden(id, entry.first); });
    std::set<std::string> own;
    for (auto& change : record->propertychanges)
        if (!change.hidden) changes.insert_or_assign(change.key, change), own.insert(change.key);

    bool isDone = isBought(id) && !isRepeatable(*record);
    bool tellsNews = !isDone && (record->tier != 0 || isRepeatable(*record));
    std::vector<PropertyRow> rows;
    for (auto& [key, change] : changes) {
        std::string textKey =
            "properties." + std::string(std::ranges::count(key, '.') == 2 ? plainOf(key) : key);
        std::string text = translated(textKey);
        if (text == textKey) continue;
        Pattern pattern(text);
        PropertyRow row{pattern.text};
        row.isNew = tellsNews && own.contains(key);
        if (pattern.hasValue) {
            auto [before, after] = isDone ? Values{{}, current(key)} : getPropertyValue(key, id);
            // If the upgrade changes nothing here, the row shows only the present value.
            row.isNew &= change.doesRepair || before != after;
            if (!change.multiplicative) before = pattern.scaled(before);
            if (row.isNew && !change.doesRepair && before.isNumber())
                row.before = pattern.show(before) + (change.multiplicative ? "" : pattern.unit);
            row.after = pattern.show(pattern.scaled(after)) + pattern.unit;
        } else if (!own.contains(key))
            continue;
        rows.push_back(row);
    }
    return rows;
}
