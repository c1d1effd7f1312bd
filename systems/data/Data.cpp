/*
 * Holds the game's properties as a table of keys and values, and tells listeners about writes and
 * events. Defaults are read from the yaml files into tables of their own, and reset copies them
 * into `values`. A normal change on the server goes through apply, which first marks the key as
 * changed and then lets write store the value and call the listeners. takeChanges hands out the
 * marked keys and clears the marks. Events store nothing: the server notifies its own listeners
 * and then sends the event to peers in the two synchronised stages.
 */
#include "systems/data/Data.h"
#include "engine/core/Text.h"
#include "engine/net/Call.h"
#include "game/GameWorld.h"
#include "systems/data/Content.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(DataService, c) { c.remote("remoteEvent", &DataService::remoteEvent, FromHost); }

void DataService::onBuilt() {
    synchronizer = add(make<DataSynchronizer>());
    synchronizer->setName("synchronizer");
    RUN_MODIFIERS.assign(content::RUN_MODIFIERS.begin(), content::RUN_MODIFIERS.end());
    parsePropertiesYaml("properties.yaml");
    parseUpgradesYaml("upgrades.yaml");
    parseAssignmentYaml("assignments.yaml");
    // Must come after the parsing above, as it reads the finished gadgets. Only gadgets that are
    // worn add their slots.
    for (auto [id, gadget] : gadgets)
        if (isWorn(*gadget))
            tarrowSupplementSlots.insert(tarrowSupplementSlots.end(), gadget->addslots.begin(),
                                         gadget->addslots.end());
}

void DataService::append(Ids& list, const std::string& id) {
    if (std::ranges::find(list, id) == list.end()) list.push_back(id);
}
// Adds an id to the content that all players have from the start, and unlocks it.
static void giveToAll(KeyTable<Value>& data, std::string_view kind, const std::string& id) {
    // The list is taken out, extended and stored back, as the change has to reach the table. An id
    // that is already there isn't added twice, but grantContent runs in either case.
    Value& all = data.at("everybody.", kind).value;
    List list = all.list();
    if (!list.has(id)) list.push(id);
    all = list;
    GameWorld->grantContent();
}
void DataService::registerRunModifier(const std::string& id) {
    append(RUN_MODIFIERS, id);
    giveToAll(gameProperties, "runmodifiers", id);
}
void DataService::registerPet(const std::string& id) { giveToAll(gameProperties, "pets", id); }
void DataService::registerSkin(const std::string& tarrowId, const std::string& skinId) {
    giveToAll(gameProperties, "skins", tarrowId + "-" + skinId);
}

// ---- reading ----

const Value& DataService::of(Key key, Key rest) const {
    if (const Value* value = values.find(key, rest)) return *value;
    // Static, so that the returned reference stays valid after the call. A stored -1 looks the
    // same to the caller; use ofOr where a key may be absent.
    static const Value MISSING = -1;
    Logger->error("Tried to access unknown data " + lowerCase(std::string(key) + std::string(rest)));
    return MISSING;
}
Value DataService::ofOr(Key key, const Value& otherwise) const { return ofOr(key, {}, otherwise); }
Value DataService::ofOr(Key key, Key rest, const Value& otherwise) const {
    const Value* value = values.find(key, rest);
    return value ? *value : otherwise;
}
int64_t DataService::getInventory(Key type, Key teamId) const {
    return whole(std::string(teamId) + ".inventory.", type);
}
Dict DataService::serialize() const {
    Dict table;
    for (auto [key, value] : values) table.set(key, value);
    return table;
}

// ---- writing ----

void DataService::apply(Key key, Key rest, const Value& value) {
    if (!Network->isServer()) {
        Logger->warn("Client is trying to apply to data.", "Data.apply",
                     Dict{{"property", std::string(key) + std::string(rest)}});
        return;
    }
    auto& entry = values.at(key, rest);
    mark(entry.key);
    write(entry.key, value);
}

// Calls the listeners at each write, even if the value stays the same. They get the key in lower case.
void DataService::write(const std::string& key, Value value) {
    auto& entry = values.at(key);
    // `old` and `value` are copies of this call's own, so a listener that writes the same key
    // again doesn't change what the next listener gets.
    Value old = std::exchange(entry.value, value);
    notify(entry.key, old, value);
}

void DataService::mark(const std::string& key) {
    auto& entry = marked.at(key);
    // The flag keeps a key from being listed twice: three writes before the next takeChanges give
    // one entry. The list holds pointers to the keys in `marked`, so entries there are set to
    // false and not erased.
    if (!std::exchange(entry.value, true)) recentlyChanged.push_back(&entry.key);
}
std::vector<std::string> DataService::takeChanges() {
    std::vector<std::string> keys;
    for (auto key : recentlyChanged) keys.push_back(*key);
    forgetChanges();
    return keys;
}
void DataService::forgetChanges() {
    // Without this, mark would find the flag still true and never list the key again.
    for (auto key : recentlyChanged) marked.set(*key, false);
    recentlyChanged.clear();
}

Value DataService::changeByInt(Key key, const Value& change) {
    Value sum = change + ofOr(key, 0);
    apply(key, sum);
    return sum;
}
void DataService::serverApply(Key key, const Value& value) { write(std::string(key), value); }

// If a property such as "team1.drill.speed" doesn't exist yet, the change starts from the value of
// "drill.speed".
void DataService::applyPropertyChange(const PropertyChange& change) {
    const Value* old = values.find(change.key);
    size_t dot = change.key.find('.');
    // Cuts off only the part before the first dot. A key without a dot has no such fallback, and
    // its change starts from an empty Value.
    if (!old && dot != change.key.npos) old = values.find(std::string_view(change.key).substr(dot + 1));
    Value changedValue = change.getChangedValue(old ? *old : Value());
    mark(change.key);
    write(change.key, changedValue);
}

const Value* DataService::gameDefault(Key key, size_t index, std::string_view source,
                                      const Value& data) const {
    const Value* value = gameProperties.find(key);
    if (!value) {
        Logger->error("data is missing", source, key);
        return nullptr;
    }
    // A single value serves for each index. Only lists have a range to keep to: with three
    // entries, index 2 is the last, and 3 is logged and gives null.
    if (!value->isList()) return value;
    List list = value->list();
    if (index < list.size()) return &list[index];
    Logger->error("invalid gameProperties index", source, data);
    return nullptr;
}
Value DataService::default_(Key key) const {
    const Value* value = gameDefault(key, 0, "Data.default", Dict{{"property", key}});
    return value ? *value : Value();
}
void DataService::applyFromGamedata(Key key, size_t index) {
    if (auto value = gameDefault(key, index, "Data.applyFromGamedata",
                                 Dict{{"property", key}, {"valueIndex", index}})) {
        mark(lowerCase(key));
        write(lowerCase(key), *value);
    }
}
void DataService::applyAdditionalFromGamedata(Key key, size_t index) {
    if (auto value = gameDefault(key, index, "Data.applyFromGamedata",
                                 Dict{{"property", key}, {"valueIndex", index}})) {
        mark(lowerCase(key));
        write(lowerCase(key), *value + of(key));
    }
}
void DataService::applyInitial(Key prefix) {
    for (auto [key, value] : gameProperties)
        if (key.starts_with(prefix)) applyFromGamedata(key, 0);
}
void DataService::reset() {
    // Keys without a default are gone after this, and listeners aren't told of their removal.
    values.clear();
    for (auto [key, value] : gameProperties) applyFromGamedata(key, 0);
}

// Properties that order a repair are restored without `apply`: each write of them repairs the Kolv.
void DataService::deserialize(const Dict& table) {
    // All values are set before the first listener runs, so a listener that reads other keys finds
    // the restored ones. In the second pass the old and the new value are therefore equal.
    for (auto& [key, value] : table) values.set(key.text(), value);
    for (auto& [key, value] : table) {
        const std::string& name = key.text();
        if (name.find("kolv.healthfractionrepair") == name.npos && name.find("kolv.baserepair") == name.npos)
            apply(name, value);
    }
}

void DataService::copyQuietly(Key to, Key from) {
    if (const Value* value = values.find(from)) values.set(std::string(to), Value(*value));
}
void DataService::replaceAll(const Dict& table) {
    values.clear();
    for (auto& [key, value] : table) values.set(key.text(), value);
    // Called once the table is complete; the loop above doesn't call the listeners for single
    // keys.
    tellFollowers();
    fullSyncReceived();
}

// ---- events ----

void DataService::event(const std::string& eventId, const Value& oldValue, const Value& newValue) {
    if (!isInTree()) return;
    if (!Network->isServer()) {
        Logger->warn("Client is trying to trigger an event.", "Data.event", Dict{{"eventId", eventId}});
        return;
    }
    localEvent(eventId, oldValue, newValue);
    remote(this, &DataService::remoteEvent, eventId, oldValue, newValue)
        .to(Network->peersIn({NetworkService::LOADOUT_STAGE_SYNC, NetworkService::LEVEL_STAGE_SYNC}));
}
void DataService::remoteEvent(std::string eventId, Value oldValue, Value newValue) {
    localEvent(eventId, oldValue, newValue);
}
void DataService::localEvent(const std::string& eventId, const Value& oldValue, const Value& newValue) {
    // An id with a capital letter, such as "waveStart", is dropped here without a message, on the
    // server as well as on the peers.
    if (eventId == lowerCase(eventId)) notify(eventId, oldValue, newValue, true);
}
