/*
 * Prices the upgrades below a root and logs the results. Choosing a root fills the list of
 * upgrades, the repeat fields and the groups of locks. Generating then runs
 * getUpgradesAndBlacklist to decide what is bought, totalCost to add it up, and a LogItem to show
 * it. A single result uses the selected upgrades and the field of each upgrade, while the run over
 * all roots uses no selection and the common field. The controls are looked up in onBuilt, so it
 * has to run before the methods that use them.
 */
#include "tool/CostCalculator/CostCalculator.h"
#include "engine/scene/Scene.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/NumberField.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Separator.h"
#include "engine/ui/Toggle.h"
#include "game/RepeatRules.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "tool/CostCalculator/LogItem.h"

REGISTER(CostCalculator, c) {}

namespace {
constexpr int MOST_REPEATS = 100; // for upgrades that can be repeated without end
constexpr int COLUMNS = 4;

// The largest number of purchases after the first.
int mostRepeatsOf(const Upgrade& record) {
    // The rule counts all purchases, the first included: 5 times means 4 repeats, and 1 or less
    // means none. Without such a rule the limit is MOST_REPEATS.
    auto times = std::ranges::find(record.repeatable, "times", &PropertyChange::keyClass);
    return times == record.repeatable.end() ? MOST_REPEATS : std::max(0, times->value.as<int>() - 1);
}

void addCost(CostCalculator::Costs& sum, const Upgrade& plain, int repeats) {
    // Works on a copy, because applyRepeatRules changes the record and the shared data must stay
    // as it is.
    Upgrade record = plain;
    // Runs once for the first purchase and once per repeat, but stops early when the upgrade is
    // sold out. If a rule doubled a price of 10, two repeats would add 10 + 20 + 40 = 70.
    for (int i = 0; i <= repeats && !isSoldOut(record); ++i) {
        for (auto& [resource, amount] : record.cost) {
            auto known = std::ranges::find(sum, resource, &CostCalculator::Costs::value_type::first);
            // Emplacing can move the whole vector, so the iterator is taken anew from its result.
            // Resources keep the order in which they first appear.
            if (known == sum.end()) known = sum.emplace(sum.end(), resource, 0);
            known->second += amount;
        }
        // The rules apply after the price is added, so the first purchase costs the plain amount.
        applyRepeatRules(record);
    }
}
} // namespace

// ---- the upgrade tree ----

CostCalculator::Roots CostCalculator::getRoots(bool invert) {
    Ids ids;
    for (auto [id, record] : Data->upgrades)
        if (!holds(ids, record->root)) ids.push_back(record->root);
    Roots roots;
    for (auto& id : ids) {
        auto gadget = Data->find(Data->gadgets, id);
        // A root whose id belongs to no gadget also lands in this group, not just the empty id.
        std::string type = gadget ? gadget->type : "empty";
        auto known = std::ranges::find(roots, type, &Roots::value_type::first);
        if (known == roots.end()) known = roots.emplace(roots.end(), type, Ids());
        known->second.push_back(id);
    }
    // Only the ids within a group are sorted or reversed. The groups themselves stay in the order
    // in which their types were first met.
    for (auto& [type, group] : roots) {
        std::ranges::sort(group);
        if (invert) std::ranges::reverse(group);
    }
    return roots;
}

Ids CostCalculator::getUpgrades(const std::string& root) {
    std::vector<UpgradeRecord> found;
    // The keys give the basic order, and an upgrade that shares its id with a gadget is left out.
    for (auto& id : Data->orderedUpgradeKeys)
        if (auto record = Data->find(Data->upgrades, id);
            record && record->root == root && !Data->gadgets.find(id))
            found.push_back(record);
    // The sort must be stable, so that upgrades of the same tier keep the order of the keys.
    std::ranges::stable_sort(found, {}, &Upgrade::tier);
    Ids ids;
    for (auto& record : found) ids.push_back(record->id);
    return ids;
}

CostCalculator::Choice CostCalculator::getUpgradesAndBlacklist(const std::string& root,
                                                               const Ids& requiredUpgrades) {
    Choice choice;
    auto& [bought, blacklist] = choice;
    // Buys one upgrade or excludes it. Ids that are unknown or already decided are skipped, so a
    // required upgrade isn't bought again when the whole root is gone through. A predecessor that
    // is neither bought nor excluded doesn't stop the purchase.
    auto consider = [&](const std::string& id) {
        auto record = Data->find(Data->upgrades, id);
        if (!record || holds(bought, id) || holds(blacklist, id)) return;
        bool forbidden = false;
        // Exclusion is passed on: if A locks B, and C needs B, then C is blacklisted too, and so
        // is what needs C and is considered later.
        for (auto& before : record->predecessors)
            if (holds(blacklist, before)) blacklist.push_back(id), forbidden = true;
        // Here one bought predecessor is enough: with P locked and Q already bought, the upgrade
        // is allowed after all.
        if (record->predecessorsany)
            for (auto& before : record->predecessors)
                if (holds(bought, before)) dropOne(blacklist, id), forbidden = false;
        if (forbidden) return;
        bought.push_back(id);
        blacklist.insert(blacklist.end(), record->locks.begin(), record->locks.end());
    };
    // The order decides who wins. If X and Y lock each other and Y is required, Y is bought first
    // and X is blacklisted, even if X has the lower tier.
    std::ranges::for_each(requiredUpgrades, consider);
    std::ranges::for_each(getUpgrades(root), consider);
    return choice;
}

CostCalculator::Costs CostCalculator::totalCost(const Ids& upgrades, bool useRepeatablesMap) const {
    Costs sum;
    for (auto& id : upgrades) {
        auto record = Data->find(Data->upgrades, id);
        if (!record) continue;
        auto own = repeats.find(id);
        // An upgrade without a field of its own counts as bought once, without repeats.
        double count = !useRepeatablesMap     ? mostRepeats->value()
                       : own != repeats.end() ? own->second->value()
                                              : 0;
        // The common field must not multiply upgrades that can't be repeated, so these get 0
        // whatever it says.
        addCost(sum, *record, record->repeatable.empty() ? 0 : int(count));
    }
    return sum;
}

// ---- the controls ----

void CostCalculator::onBuilt() {
    Super::onBuilt();
    mostRepeats = descendant<NumberField>("RepeatSpinBox");
    rootList = descendant<ItemList>("RootList");
    upgradeList = descendant<ItemList>("UpgradeList");
    log = descendant("LogContainer");
    press("GenerateSingleButton", [this] { generateSingleItem(); });
    press("GenerateAllButton", [this] { generateAllItems(); });
    press("ClearAllButton", [this] { clearLog(); });
    press("MaxRepeatButton", [this] { updateMaxRepeats(); });
    onKey("f2", [this] { generateSingleItem(); });
    onKey("f3", [this] { generateAllItems(); });
    onKey("f4", [this] { clearLog(); });
    onKey("tarrow1_drop", [this] { updateMaxRepeats(); });
    onKey("kolv_ability1", [this] { mostRepeats->setValue(mostRepeats->value() - 1); });
    onKey("kolv_ability2", [this] { mostRepeats->setValue(mostRepeats->value() + 1); });
    mostRepeats->refused.connect(this, [this](const std::string& text) { refuse("No number: " + text); });
}

void CostCalculator::onReady() {
    Super::onReady();
    Ids all;
    for (auto& [type, ids] : getRoots()) all.insert(all.end(), ids.begin(), ids.end());
    std::ranges::sort(all);
    for (auto& id : all) addItem(*rootList, id);
    // The list reports only an index, so the handler keeps its own copy of the sorted ids. List
    // and copy must have the same order.
    rootList->chosen.connect(this, [this, all](size_t item) {
        Audio->sound("gui_select");
        choose(all[item]);
    });
}

void CostCalculator::addItem(ItemList& list, const std::string& id) {
    auto item = list.addItem(id, LogItem::loadIcon(id));
    item->setIconScale(LogItem::SMALL_ICON);
    dressed(item);
}

void CostCalculator::choose(const std::string& wanted) {
    root = wanted;
    isChosen = true;
    buildUpgradeList();
    buildLockList();
}

void CostCalculator::buildUpgradeList() {
    upgradeList->clear();
    auto fields = descendant("RepeatablesContainer");
    while (!fields->children().empty()) fields->children().back()->freeNow();
    // The map holds plain pointers to the fields just freed, so it has to be emptied along with
    // them.
    repeats.clear();
    for (auto& id : getUpgrades(root)) {
        addItem(*upgradeList, id);
        auto record = Data->find(Data->upgrades, id);
        if (record->repeatable.empty()) continue;
        // The title stands above its field, as some titles fill the whole column.
        auto title = fields->add(make<Label>());
        title->setTranslates(false);
        title->setText(id);
        auto field = fields->add(make<NumberField>());
        field->highest = mostRepeatsOf(*record);
        field->refused.connect(this, [this](const std::string& text) { refuse("No number: " + text); });
        repeats[id] = field;
    }
    dressed(fields);
}

// Lists upgrades that exclude each other in groups.
void CostCalculator::buildLockList() {
    std::vector<Ids> groups;
    for (auto& id : getUpgrades(root)) {
        auto record = Data->find(Data->upgrades, id);
        if (record->locks.empty()) continue;
        // An upgrade that is already a member extends that group. If A locks B and B locks C, A
        // starts the group B, A, and B then adds C to it.
        auto group = std::ranges::find_if(groups, [&](auto& ids) { return holds(ids, id); });
        if (group == groups.end()) group = groups.emplace(groups.end());
        // Copied, as the upgrade itself is appended and the record must not change.
        Ids members = record->locks;
        members.push_back(id);
        for (auto& member : members)
            if (!holds(*group, member)) group->push_back(member);
    }
    descendant<Control>("LockContainer")->setVisible(!groups.empty());
    auto box = descendant("LockGroupContainer");
    while (!box->children().empty()) box->children().back()->freeNow();
    for (auto& group : groups) {
        // Compares addresses to put a separator before each group except the first.
        if (&group != &groups.front()) dressed(box->add(make<Separator>()));
        for (auto& id : group) dressed(LogItem::addIcon(*box, id));
    }
}

// ---- the log ----

void CostCalculator::addToLog(Node& group, const std::string& itsRoot, const Ids& requiredUpgrades,
                              bool isSingle) {
    auto [bought, blacklist] = getUpgradesAndBlacklist(itsRoot, requiredUpgrades);
    auto item = makeScene<LogItem>("tool/CostCalculator/LogItem");
    // New single results go to the top of their grid, while those of a run over all roots keep the
    // order of the roots.
    group.insert(isSingle ? 0 : group.children().size(), item);
    item->buildName(itsRoot);
    // The repeat fields belong to the chosen root only, so just a single result may use them.
    item->buildCosts(totalCost(bought, isSingle));
    item->buildRequired(requiredUpgrades);
    item->buildBlacklist(blacklist);
    dressed(item);
}
Node& CostCalculator::addGroup(size_t index) {
    auto group = log->insert(index, make<GridBox>());
    group->setColumns(COLUMNS);
    return *group;
}

void CostCalculator::generateSingleItem() {
    if (!isChosen) return refuse("Choose a root first");
    // The weak pointer becomes empty when clearLog frees the grid, and the next single result then
    // makes a new one at the top.
    if (!singles) singles = &addGroup(0);
    addToLog(*singles, root, upgradeList->chosenTexts(), true);
    finish("Added up " + (root.empty() ? "what has no root" : root));
}

void CostCalculator::generateAllItems() {
    int count = 0;
    for (auto& [type, ids] : getRoots()) {
        if (!log->children().empty()) dressed(log->add(make<Separator>()));
        // The size is read after the separator is added, so the grid comes below it and below
        // earlier results.
        Node& group = addGroup(log->children().size());
        for (auto& id : ids) addToLog(group, id, {}, false), ++count;
    }
    finish("Added up " + std::to_string(count) + " roots");
}

void CostCalculator::clearLog() {
    while (!log->children().empty()) log->children().back()->freeNow();
    tell("Cleared");
}
void CostCalculator::updateMaxRepeats() {
    for (auto& [id, field] : repeats) field->setValue(mostRepeats->value());
    tell("All repeats set to " + std::to_string(int(mostRepeats->value())));
}
