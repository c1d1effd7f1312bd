// Reads properties.yaml, upgrades.yaml and assignments.yaml. They look like YAML, but are read line by line,
// and a blank line ends a block.
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"

namespace {
// Strips comments. A line that held only a comment is dropped, as a blank line ends a block.
std::vector<std::string> linesIn(std::string_view text) {
    std::vector<std::string> lines;
    for (auto& line : split(replaced(text, "\r", ""), "\n")) {
        // A "#" inside a line counts only after a space, so "a#b" stays data.
        size_t mark = line.starts_with('#') ? 0 : line.find(" #");
        std::string data = line.substr(0, mark);
        // If only spaces are left, find_last_not_of gives npos, and npos + 1 is 0, so the whole
        // line is erased and then dropped.
        if (mark != line.npos) data.erase(data.find_last_not_of(' ') + 1);
        if (mark == line.npos || !data.empty()) lines.push_back(data);
    }
    // A text that ends with a line break leaves one empty piece at the end, which is no blank
    // line.
    if (!lines.empty() && lines.back().empty()) lines.pop_back();
    return lines;
}
// A file that can't be read ends the program with code 1. The empty text lets the calling parser
// run through without lines until then.
std::string wholeFile(const std::string& path) {
    FileError error;
    auto text = Program::current->settings.files.game.readText(path, &error);
    if (text) return *text;
    Logger->error("Failed to open " + path + " - Error: " + error.message());
    Program::current->quit(1);
    return "";
}

struct Field {
    std::string key, value;
};
// Text after a second colon is ignored.
Field fieldOf(std::string_view line) {
    // The key becomes lower case, but the value keeps its capitals: "  Cost: Big" gives "cost" and
    // "Big". Without a colon the value is empty.
    auto pieces = split(line, ":");
    return {lowerCase(trimmed(pieces[0])), pieces.size() > 1 ? trimmed(pieces[1]) : std::string()};
}
std::string blockOf(const std::string& line) { return lowerCase(line.substr(0, line.find(':'))); }
bool isIndented(const std::string& line) { return line.starts_with(' '); }
// A single character left after trimming counts as blank, too.
bool isBlank(const std::string& line) { return trimmed(line).size() <= 1; }

// Drops the first and last character without looking at them: "[Kolv1, 3]" becomes "[kolv1,3]",
// then "kolv1,3", then a list of two.
Value bracketed(std::string_view value) {
    std::string inside = lowerCase(replaced(value, " ", ""));
    inside = inside.size() > 1 ? inside.substr(1, inside.size() - 2) : "";
    List list;
    for (auto& piece : split(inside, ",")) list.push(strToVar(piece));
    return list;
}
} // namespace

void DataService::parsePropertiesYaml(const std::string& path) {
    std::string currentClass;
    for (auto& line : linesIn(wholeFile(path))) {
        // Empty pieces are left out, so the number of pieces tells the kind of line: none is a
        // blank line, one is the name of a class such as "kolv:", two are a property. Indentation
        // plays no part, and lines with more pieces are skipped.
        auto pieces = split(line, ":", false);
        if (pieces.empty())
            currentClass.clear();
        else if (pieces.size() == 1)
            currentClass = lowerCase(trimmed(pieces[0]));
        if (pieces.size() != 2) continue;

        std::string key = currentClass + "." + lowerCase(trimmed(pieces[0]));
        // A name that contains "template" goes to its own table. Cutting 8 characters removes that
        // word from the end: "healthTemplate" in the block "Kolv" gives "kolv.healthtemplate",
        // then "kolv.health".
        if (lowerCase(pieces[0]).find("template") != std::string::npos)
            templates.set(key.substr(0, key.size() - std::min<size_t>(8, key.size())), trimmed(pieces[1]));
        else if (pieces[1].find(',') != std::string::npos) {
            // A comma makes the value a list, from which applyFromGamedata picks one entry by its
            // index.
            List list;
            for (auto& piece : split(pieces[1], ",")) list.push(strToVar(trimmed(piece)));
            gameProperties.set(key, list);
        } else
            gameProperties.set(key, strToVar(trimmed(pieces[1])));
    }
}

// ---- upgrades ----

void DataService::storeUpgradeData(const std::string& key, UpgradeRecord record) {
    // Must be looked up before the tables are written, or each key would seem known. A key that is
    // defined again keeps its first place in orderedUpgradeKeys.
    bool known = gadgets.find(key) || supplements.find(key) || upgrades.find(key);
    auto remember = [&] {
        if (!known) orderedUpgradeKeys.push_back(key);
    };
    static constexpr std::string_view GADGETS[] = {"gadget", "primarygadget", "tarrow",
                                                   "kolv",   "weapon",        "gamemode"};
    const std::string& type = record->type;
    if (std::ranges::find(GADGETS, type) != std::end(GADGETS)) {
        // Only a game mode takes anything over from the record it replaces, and only from `more`.
        // This has to happen before the new record is set.
        if (auto before = find(gadgets, key); before && type == "gamemode")
            record->more.merge(before->more); // a mod may leave out fields of the game mode that it changes
        gadgets.set(key, record);
        remember();
        // A Tarrow is registered even if it is hidden, unlike Kolvs and game modes. Registering an
        // id twice does no harm, as append skips ids that the list has.
        if (type == "tarrow") registerTarrow(key);
        if (type == "kolv" && !record->more.get("hidden")) registerKolv(key); // players can choose it
        if (type == "gamemode" && !record->more.get("hidden")) registerGameMode(key);
    } else if (type == "supplement") {
        // Both tables share this one record, so a change through one shows in the other.
        record->id = key;
        supplements.set(key, record);
        upgrades.set(key, record);
        remember();
    } else if (type == "worldmodifier")
        worldModifiers.set(key, record);
    else if (type == "versusmodifier")
        versusModifiers.set(key, record);
    else if (type == "reward") {
        // Rewards never enter `upgrades`, where prune would set their id, so they get it here.
        record->id = key;
        rewards.set(key, record);
    } else if (!record->predecessors.empty()) {
        // Any other type counts as an upgrade only if it names a predecessor; without one the
        // record isn't stored.
        upgrades.set(key, record);
        remember();
    }
}

namespace {
// Reads upgrades.yaml block by block.
class UpgradeReader {
public:
    explicit UpgradeReader(DataService& data) : data(data) {}

    // A line without indentation starts a new record, and it closes the one before even if no
    // blank line stands between them.
    void read(const std::string& line) {
        if (isBlank(line)) return close();
        if (isIndented(line)) return readField(line);
        close();
        key = blockOf(line);
        record = std::make_shared<Upgrade>();
    }

private:
    // The open dictionary must be written first, as it belongs to this record. Clearing `record`
    // keeps a second blank line from storing it again, and makes readField skip fields until the
    // next block starts.
    void close() {
        closeDictionary();
        if (record) data.storeUpgradeData(key, record);
        record = nullptr;
    }
    // Entries are gathered and handed over in one piece. A field with neither a value nor entries
    // is set to an empty dictionary.
    void closeDictionary() {
        if (!dictionary.empty() && record) record->set(dictionary, entries);
        dictionary.clear();
        entries = Dict();
    }

    void readField(const std::string& line) {
        // Comes before the check of `record`, which is already null when the list goes on after a
        // blank line.
        if (changes) { // a list of changes goes on until the next field, even after a blank line
            std::string text = trimmed(line);
            if (text.starts_with('-')) return void(changes->emplace_back(text.substr(1)));
            changes = nullptr;
        }
        if (!record) return;
        if (!dictionary.empty()) {
            // Four spaces mark an entry of the open dictionary, fewer mark the next field: after "
            // cost:" the line "    iron: 3" adds iron with 3, and "  type: gadget" closes the
            // dictionary.
            if (line.starts_with("    ")) {
                auto [name, value] = fieldOf(line);
                return entries.set(strToVar(name), strToVar(value)); // keys may be numbers
            }
            closeDictionary();
        }
        auto [name, value] = fieldOf(line);
        if (name == "propertychanges" || name == "repeatable") {
            // `changes` points into this record. close() lets go of `record`, and storeUpgradeData
            // may not store it, so `owner` keeps the list alive while lines can still be added.
            owner = record;
            changes = name == "repeatable" ? &record->repeatable : &record->propertychanges;
            // If a block has the field twice, the later list replaces the earlier one.
            changes->clear();
        } else if (value.starts_with('['))
            record->set(name, bracketed(value));
        else if (value.empty())
            dictionary = name;
        else
            record->set(name, strToVar(value));
    }

    DataService& data;
    std::string key, dictionary;
    UpgradeRecord record, owner; // owner: the record that `changes` belongs to
    std::vector<PropertyChange>* changes = nullptr;
    Dict entries;
};

// Replaces types among the predecessors: "kolv" becomes all Kolvs.
void spreadTypes(DataService& data) {
    for (auto [id, record] : data.upgrades) {
        // The list is emptied and built anew in the same order. The id of an existing upgrade
        // stays as it is. A name that is neither an id nor the type of a gadget also stays, and is
        // left to prune.
        Ids named = std::exchange(record->predecessors, {});
        for (auto& before : named) {
            size_t known = record->predecessors.size();
            if (!data.upgrades.find(before))
                for (auto [other, gadget] : data.gadgets)
                    if (gadget->type == before) record->predecessors.push_back(other);
            if (record->predecessors.size() == known) record->predecessors.push_back(before);
        }
    }
}

// Removes unknown predecessors, and upgrades that have no others. Repeats this, as a removed upgrade may have
// been a predecessor itself.
void prune(DataService& data) {
    // If b needs a, and a needs an unknown id, b may stand before a in the table. Then b is found
    // only in the next pass, after a is gone. Each further pass follows a removal, so this ends.
    for (bool removed = true; removed;) {
        removed = false;
        for (auto [id, record] : data.upgrades) {
            // Plain upgrades get their id here, and findTiers relies on it.
            record->id = id;
            Ids unknown;
            for (auto& before : record->predecessors)
                if (!data.upgrades.find(before)) unknown.push_back(before);
            // Records without predecessors pass here, too, so gadgets that need nothing stay.
            if (unknown.empty()) continue;
            if (unknown.size() < record->predecessors.size()) {
                Logger->warn("Upgrade " + id + " has an unknown predecessors " + toText(Value(unknown)) +
                             ". Removing these from predecessors.");
                std::erase_if(record->predecessors,
                              [&](auto& before) { return !data.upgrades.find(before); });
            } else {
                Logger->warn("Upgrade " + id + " has only unknown predecessor . Removing it from upgrades.");
                std::erase(data.orderedUpgradeKeys, id);
                // The table keeps the erased entry and its key, so the loop and `id` stay valid,
                // but `record` is null from here on.
                data.upgrades.erase(id);
                removed = true;
            }
        }
    }
}

// Sets the tier of each upgrade: one more than the highest tier of its predecessors.
void findTiers(DataService& data) {
    std::vector<UpgradeRecord> open;
    KeyTable<bool> settled;
    // Gadgets are the ground level: they keep tier 0 and count as settled from the start.
    for (auto [id, gadget] : data.gadgets) settled.set(id, true);
    for (auto& id : data.orderedUpgradeKeys)
        if (auto record = DataService::find(data.upgrades, id); record && !settled.find(id))
            open.push_back(record);
    for (int tier = 1; !open.empty(); ++tier) {
        std::vector<UpgradeRecord> next;
        // Takes the upgrades whose predecessors are all settled. They are settled only after this
        // pass, so one that needs another of the same round waits: if a needs a gadget and b needs
        // a, a gets tier 1 and b tier 2.
        std::erase_if(open, [&](auto& record) {
            for (auto& before : record->predecessors)
                if (!settled.find(before)) return false;
            next.push_back(record);
            return true;
        });
        // What is left waits for itself in a circle, or for such a circle, and keeps tier 0.
        if (next.empty()) break;
        for (auto& record : next) {
            record->tier = tier;
            settled.set(record->id, true);
        }
    }
}

// Follows the first predecessor down to a record of tier 0 and notes its id as root: from c over b
// to gadget g, both b and c get g. The number of steps is limited, so the walk ends in any case.
// If the chain breaks off, root stays as it was.
void findRoots(DataService& data) {
    for (auto [id, record] : data.upgrades) {
        if (record->tier <= 0) continue;
        auto root = record;
        for (size_t steps = 0; root && root->tier > 0 && steps < data.upgrades.size(); ++steps)
            root = root->predecessors.empty() ? nullptr
                                              : DataService::find(data.upgrades, root->predecessors[0]);
        if (root) record->root = root->id;
        auto first = record->predecessors.empty() ? nullptr
                                                  : DataService::find(data.upgrades, record->predecessors[0]);
        // For these upgrades asTarrowGadgetUpgrade later replaces the predecessors with each
        // player's own copy of the root.
        if (record->tier == 1 && first && first->sceneOf(SUIT)) record->followstarrowgadget = true;
    }
}
} // namespace

void DataService::parseUpgradesYaml(const std::string& path) { readUpgrades(wholeFile(path)); }
void DataService::readUpgrades(std::string_view text) {
    UpgradeReader reader(*this);
    for (auto& line : linesIn(text)) reader.read(line);

    // The tables still hold the records of earlier calls, so tiers are counted anew for all of
    // them.
    for (auto [id, record] : upgrades) record->tier = 0;
    for (auto [id, gadget] : gadgets) {
        gadget->id = id;
        gadget->tier = 0;
        // Gadgets join the upgrades so that others can name them as predecessors; prune would take
        // them for unknown otherwise.
        upgrades.set(id, gadget);
    }
    // The order matters: prune would remove an upgrade that names only a type, such as "kolv", if
    // the types weren't replaced yet.
    spreadTypes(*this);
    prune(*this);
    findTiers(*this);
    findRoots(*this);
    // An upgrade ranks at least as high as those it locks: tier 1 that locks tier 3 becomes 3.
    // This comes last, as findRoots takes tier 0 for a gadget and tier 1 for its direct followers.
    for (auto [id, record] : upgrades)
        for (auto& locked : record->locks)
            if (auto other = find(upgrades, locked)) record->tier = std::max(record->tier, other->tier);
}

// ---- assignments ----

void DataService::parseAssignmentYaml(const std::string& path) {
    std::shared_ptr<Assignment> assignment;
    // The list to which lines with "-" are added. It goes on until the next field, even after a blank line.
    std::vector<PropertyChange> Assignment::* changes = nullptr;
    // May run several times for one assignment. The table shares the pointer, so fields read after
    // a blank line still reach the stored record.
    auto store = [&] {
        if (assignment) assignments.set(assignment->id, assignment);
    };
    auto ids = [](std::string_view value) {
        Ids list = split(value, ",", false);
        for (auto& id : list) id = trimmed(id);
        return list;
    };
    for (auto& line : linesIn(wholeFile(path))) {
        if (isBlank(line)) {
            store();
            continue;
        }
        if (!isIndented(line)) {
            store();
            assignment = std::make_shared<Assignment>();
            assignment->id = blockOf(line);
            continue;
        }
        if (!assignment) continue;
        // The first line without "-" ends the list and is then read as a field itself.
        if (changes) {
            std::string text = trimmed(line);
            if (text.starts_with('-')) {
                (*assignment.*changes).emplace_back(trimmed(text.substr(1)));
                continue;
            }
            changes = nullptr;
        }
        // Fields with other names are ignored, and a tier or number of gadgets that can't be read
        // becomes 0.
        auto [key, value] = fieldOf(line);
        if (key == "tier")
            assignment->tier = int(wholeOf(value).value_or(0));
        else if (key == "freegadgets")
            assignment->freeGadgets = int(wholeOf(value).value_or(0));
        else if (key == "hidden")
            assignment->hidden = value == "true";
        else if (key == "mod")
            assignment->isMod = value == "true";
        else if (key == "propertychanges")
            changes = &Assignment::propertyChanges;
        else if (key == "challengepropertychanges")
            changes = &Assignment::challengePropertyChanges;
        else if (key == "multiplayermodifier")
            changes = &Assignment::multiplayerModifier;
        else if (key == "upgradelimits")
            assignment->upgradeLimits = ids(value);
        else if (key == "worldmodifiers")
            assignment->worldModifiers = ids(value);
        else if (key == "worldid")
            assignment->worldId = value;
        else if (key == "maparchetype")
            assignment->mapArchetype = value;
        else if (key == "goaltype")
            assignment->goaltype = value;
        else if (key == "challengegoalvalue")
            assignment->challengeGoalValue = value;
        else if (key == "goalvalue") {
            // Depends on the order in the file: "goaltype" must stand above "goalvalue", or the
            // value is kept as plain text instead of a check.
            if (assignment->goaltype == "property")
                assignment->goalCheck = PropertyCheck(value);
            else
                assignment->goalvalue = value;
        }
    }
    // The last block may end without a blank line.
    store();
}
