/*
 * Converts upgrade records between their named fields and the members of `Upgrade`. Tables pair
 * field names with pointers to members, and both `set` and `toDict` walk them, so the two
 * directions use the same names. Fields that need a conversion of their own, such as the cost, are
 * handled after the tables, and unknown ones are kept in `more`, from which `toDict` starts.
 * `fromDict` just calls `set` for each entry, so missing fields keep the defaults of the struct.
 */
#include "systems/data/Upgrade.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"

namespace {
struct Names {
    std::string_view name;
    Ids Upgrade::* ids;
};
// A new list of ids needs only its member and a row here to be both read and written. The same
// holds for the other three tables and their types.
constexpr Names LISTS[] = {
    {"predecessors", &Upgrade::predecessors},
    {"successors", &Upgrade::successors},
    {"limit", &Upgrade::limit},
    {"excludelimit", &Upgrade::excludelimit},
    {"unlockslimits", &Upgrade::unlockslimits},
    {"locks", &Upgrade::locks},
    {"addslots", &Upgrade::addslots},
    {"takeslots", &Upgrade::takeslots},
};
constexpr std::pair<std::string_view, std::string Upgrade::*> TEXTS[] = {
    {"id", &Upgrade::id}, {"tr_id", &Upgrade::trId}, {"type", &Upgrade::type}, {"root", &Upgrade::root}};
constexpr std::pair<std::string_view, bool Upgrade::*> FLAGS[] = {
    {"predecessorsany", &Upgrade::predecessorsany},
    {"keepunavailablepredecessors", &Upgrade::keepunavailablepredecessors},
    {"followstarrowgadget", &Upgrade::followstarrowgadget}};
constexpr std::pair<std::string_view, std::vector<PropertyChange> Upgrade::*> CHANGES[] = {
    {"propertychanges", &Upgrade::propertychanges}, {"repeatable", &Upgrade::repeatable}};
} // namespace

void Upgrade::set(const std::string& field, const Value& value) {
    for (auto& [name, ids] : LISTS)
        if (name == field) {
            (this->*ids).clear();
            // A lone id may stand without a list: "shield" gives the same result as a list with
            // just "shield".
            if (!value.isList()) (this->*ids).push_back(toPlain(value));
            for (auto& id : value.list()) (this->*ids).push_back(toPlain(id));
            return;
        }
    for (auto& [name, text] : TEXTS)
        if (name == field) return void(this->*text = toPlain(value));
    for (auto& [name, flag] : FLAGS)
        if (name == field) return void(this->*flag = bool(value));
    for (auto& [name, changes] : CHANGES)
        if (name == field) {
            (this->*changes).clear();
            // Setting a field replaces the former changes instead of adding to them, as with the
            // lists of ids.
            for (auto& change : value.list())
                (this->*changes).push_back(PropertyChange::fromDict(change.dict()));
            return;
        }

    if (field == "tier")
        tier = value.as<int>();
    else if (field == "scenes") {
        scenes.clear();
        for (auto& [slot, path] : value.dict()) scenes.emplace_back(slot.text(), path.text());
    } else if (field == "cost" && value.isWhole())
        badges = value.as<int>();
    else if (field == "cost" && value.isDict()) {
        cost.clear();
        for (auto& [resource, amount] : value.dict()) cost.emplace_back(resource.text(), amount.as<int>());
    } else if (field == "cost" && value.text().find('=') != std::string::npos) {
        cost.clear();
        // A text such as "iron=3, gold=2" becomes the pairs iron 3 and gold 2. Names are trimmed
        // because of the space after the comma, and a piece without "=" is skipped.
        for (auto& piece : split(value.text(), ",")) {
            auto parts = split(piece, "=");
            if (parts.size() > 1) cost.emplace_back(trimmed(parts[0]), int(digitsOf(parts[1])));
        }
    } else
        more.set(field, value);
}

Dict Upgrade::toDict() const {
    // A deep copy, so that changes to the result don't reach the nested values of this record. It
    // comes first, so known fields are set on top of it.
    Dict dict = more.deepCopy();
    auto put = [&](std::string_view name, const Value& value) {
        // Values that count as false are left out, which keeps the result short; `fromDict` then
        // falls back on the defaults.
        if (value) dict.set(name, value);
    };
    for (auto& [name, ids] : LISTS) put(name, this->*ids);
    for (auto& [name, text] : TEXTS) put(name, this->*text);
    for (auto& [name, flag] : FLAGS) put(name, this->*flag);
    for (auto& [name, changes] : CHANGES) {
        List list;
        for (auto& change : this->*changes) list.push(change.toDict());
        put(name, list);
    }
    // Bypasses `put`, so the tier is written whatever its value.
    dict.set("tier", tier);
    // Shares the key "cost" with the resources below, as `set` tells the two apart by type. If
    // both are written, the resources come later and replace the number.
    put("cost", badges);
    Dict costs, places;
    for (auto& [resource, amount] : cost) costs.set(resource, amount);
    for (auto& [slot, path] : scenes) places.set(slot, path);
    put("cost", costs);
    put("scenes", places);
    return dict;
}

Upgrade Upgrade::fromDict(const Dict& dict) {
    Upgrade made;
    for (auto& [field, value] : dict) made.set(field.text(), value);
    return made;
}
