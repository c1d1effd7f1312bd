// The property store: it holds all rules and numbers that change during a game, such as "team1.kolv.health".
// The host writes them and clients get copies. Followers and listeners are called before a write returns.
#pragma once
#include "systems/data/Assignment.h"
#include "systems/data/KeyTable.h"
#include "systems/data/OwnedRecords.h"
#include "systems/data/PropertyListeners.h"
#include "systems/data/StoreTools.h"
#include "systems/data/Upgrade.h"
#include "systems/logger/Logger.h"

class DataSynchronizer;

class DataService : public PropertyListeners, public OwnedRecords, public StoreTools {
    NODE(DataService, PropertyListeners)
public:
    // ---- reading: with a whole key, or with owner and rest: real(teamId, ".kolv.health") ----
    const Value& of(Key key, Key rest = {}) const; // a missing key logs an error and gives -1
    double real(Key key, Key rest = {}) const { return of(key, rest).real(); }
    int64_t whole(Key key, Key rest = {}) const { return of(key, rest).whole(); }
    bool flag(Key key, Key rest = {}) const { return bool(of(key, rest)); }
    const std::string& text(Key key, Key rest = {}) const { return of(key, rest).text(); }
    Value ofOr(Key key, const Value& otherwise) const;
    Value ofOr(Key key, Key rest, const Value& otherwise) const;
    bool has(Key key, Key rest = {}) const { return values.find(key, rest); }
    Value default_(Key key) const; // the start value in properties.yaml
    int64_t getInventory(Key type, Key teamId) const;
    Dict serialize() const;

    // ---- writing, only on the host ----
    void apply(Key key, const Value& value) { apply(key, {}, value); }
    void apply(Key key, Key rest, const Value& value);
    Value changeByInt(Key key, const Value& change);
    void reset(); // back to the start values of properties.yaml
    void deserialize(const Dict& table);

    // ---- on any peer ----
    void serverApply(Key key, const Value& value); // takes over a change from the host
    void applyPropertyChange(const PropertyChange& change);
    // Writes the start value from properties.yaml or, if that is a list, its entry `index`. The second
    // function adds this to the present value instead.
    void applyFromGamedata(Key key, size_t index);
    void applyAdditionalFromGamedata(Key key, size_t index);
    void applyInitial(Key prefix);
    void copyQuietly(Key to, Key from); // copies without calling followers and listeners
    // Takes over a full copy from the host, then calls the followers and sends fullSyncReceived.
    void replaceAll(const Dict& table);
    Signal<> fullSyncReceived;

    // ---- events: sent to listeners, but not stored. Ids with capitals reach nobody ----
    // `event` is for the host and reaches the clients, too; `localEvent` stays on this peer.
    void event(const std::string& eventId, const Value& oldValue = {}, const Value& newValue = {});
    void localEvent(const std::string& eventId, const Value& oldValue = {}, const Value& newValue = {});

    // ---- recent changes, for DataSynchronizer ----
    void trackChanges() { forgetChanges(); }
    void stopTracking() { forgetChanges(); }
    std::vector<std::string> takeChanges();
    void forgetChanges();
    DataSynchronizer* synchronizer = nullptr; // sends the changes to the clients
    const KeyTable<Value>& all() const { return values; }

    // ---- the records of the data files, see DataFiles.cpp ----
    void parsePropertiesYaml(const std::string& path);
    void parseUpgradesYaml(const std::string& path);
    void readUpgrades(std::string_view text);
    void parseAssignmentYaml(const std::string& path);
    void storeUpgradeData(const std::string& key, UpgradeRecord record);
    KeyTable<Value> gameProperties;
    KeyTable<std::string> templates;
    KeyTable<UpgradeRecord> upgrades, gadgets, supplements, rewards, worldModifiers, versusModifiers;
    KeyTable<std::shared_ptr<Assignment>> assignments;
    Ids orderedUpgradeKeys, tarrowSupplementSlots;
    // Finds a record by id; nullptr if it is missing.
    template <class T> static std::shared_ptr<T> find(const KeyTable<std::shared_ptr<T>>& records, Key id) {
        auto found = records.find(id);
        return found ? *found : nullptr;
    }

    // ---- what players can choose in the hall; the first Kolv, Tarrow, mode and gadget are the defaults ----
    Ids loadoutKolvs{"kolv1", "kolv2", "kolv3", "kolv4"};
    Ids loadoutTarrows{"tarrow1", "tarrow2", "tarrow3", "tarrow4"};
    Ids loadoutGameModes{"relichunt", "assignments", "prestige", "versus"};
    Ids loadoutGadgets{"shield", "repellent", "orchard", "droneyard"};
    Ids loadoutPrestigeModeVariants{"prestige-countdown", "prestige-endless", "prestige-provocation",
                                    "prestige-miner"};
    Ids RUN_MODIFIERS;
    void registerKolv(const std::string& id) { append(loadoutKolvs, id); }
    void registerTarrow(const std::string& id) { append(loadoutTarrows, id); }
    void registerGameMode(const std::string& id) { append(loadoutGameModes, id); }
    void registerGadget(const std::string& id) { append(loadoutGadgets, id); }
    void registerRunModifier(const std::string& id);
    void registerPet(const std::string& id);
    void registerSkin(const std::string& tarrowId, const std::string& skinId);

    void onBuilt() override;

private:
    void remoteEvent(std::string eventId, Value oldValue, Value newValue);
    static void append(Ids& list, const std::string& id); // does nothing if the list has it
    void write(const std::string& key, Value value);      // takes a copy, as `value` may be the stored value
    void mark(const std::string& key);
    const Value* present(Key key) const override { return values.find(key); }
    const Value* gameDefault(Key key, size_t index, std::string_view source, const Value& data) const;

    KeyTable<Value> values;
    KeyTable<bool> marked;                           // keys stay in it, so that marking them again is quick
    std::vector<const std::string*> recentlyChanged; // keys in the order of their first write
};

inline Service<DataService> Data;
