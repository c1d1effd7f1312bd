// Names in the data files must lead somewhere, and values that the code reads must be in them.
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "game/mine/MapArchetype.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include "tests/Game.h"
#include "tests/data/Quotes.h"
#include <set>

namespace {
using Names = std::set<std::string, std::less<>>;

// Holds the names in the game's data against the strings quoted in its sources, in both
// directions. RecordCheck walks the upgrade tables and gathers faults while it is constructed,
// whereas missingValues looks up the property keys that the code reads among the values in Data.
// Both work on the global Data, so a test must create its Start first. The quotes are collected
// once and shared by the tests, and they come from the real game folder even when Start runs on
// changed data files.
const std::vector<Quote>& code() {
    static const std::vector<Quote> all = quotesOf(Files::besideProgram("kolv-tests").game);
    return all;
}
// Both ".dps" and "laser." count as names of "laser.dps", as the code joins some keys from parts.
bool isNamed(const std::string& key) {
    // The quotes are lowered but the key is not, so a capital letter in the compared part of a key
    // prevents a match.
    static const Names names = [] {
        Names all;
        for (auto& quote : code()) all.insert(lowerCase(quote.text));
        return all;
    }();
    // Each dot is tried in turn: "a.b.c" is found by ".b.c" or "a." at the first dot, and by ".c"
    // or "a.b." at the second.
    for (size_t dot = key.find('.'); dot != key.npos; dot = key.find('.', dot + 1))
        if (names.contains(key.substr(dot)) || names.contains(key.substr(0, dot + 1))) return true;
    // A key with a number at its end, such as "drone12", is also found if the code names only
    // "drone" or ".drone".
    std::string numbered = key;
    while (std::isdigit(numbered.back())) numbered.pop_back();
    return names.contains(key) || names.contains("." + key) ||
           (numbered != key && (names.contains(numbered) || names.contains("." + numbered)));
}

// Looks through all records of the upgrades file for names that lead nowhere.
class RecordCheck {
public:
    // Kept in the order of finding, which the last test relies on when it compares the list.
    Ids faults; // such as "laserbend: no scene content/Nothing"

    RecordCheck() {
        // All slots and limits must be gathered before the first check, as a record may name a
        // slot that only a later record or table adds.
        for (auto table : tables())
            for (auto [id, record] : *table) {
                slots.insert(record->addslots.begin(), record->addslots.end());
                limits.insert(record->unlockslimits.begin(), record->unlockslimits.end());
                for (auto& limit : record->more.get("upgradelimits").as<Ids>()) limits.insert(limit);
            }
        // Assignments can open limits too, but they are not checked themselves.
        for (auto [id, assignment] : Data->assignments)
            limits.insert(assignment->upgradeLimits.begin(), assignment->upgradeLimits.end());
        for (auto table : tables())
            for (auto [key, record] : *table) {
                // Must be set before the checks: expect() puts it in front of each fault, and the
                // names of actions, icons and texts are built from it.
                id = key;
                check(*record);
                // The tables are told apart by address. Rewards and modifiers are not asked for an
                // icon or texts.
                if (table == &Data->upgrades) checkLook(*record);
            }
    }

private:
    static std::array<KeyTable<UpgradeRecord>*, 4>
    tables() { // without gadgets and supplements, which `upgrades` contains as well
        return {&Data->upgrades, &Data->rewards, &Data->worldModifiers, &Data->versusModifiers};
    }
    // Notes the fault and goes on, so one record can report several.
    void expect(bool isThere, const std::string& what) {
        if (!isThere) faults.push_back(id + ": " + what);
    }
    void check(const Upgrade& record) {
        for (auto& [slot, scene] : record.scenes) {
            expect(isNamed(slot), "no place " + slot);
            expect(sceneExists(scene), "no scene " + scene);
        }
        // A limit may be opened by a record or an assignment, or be named by the code alone. Slots
        // below have no such second way: a record must add them.
        for (auto list : {&record.limit, &record.excludelimit})
            for (auto& limit : *list)
                expect(limits.contains(limit) || isNamed(limit), "nothing opens " + limit);
        for (auto& slot : record.takeslots) expect(slots.contains(slot), "no slot " + slot);
        for (auto& [resource, amount] : record.cost)
            expect(Texture::exists("content/icons/icon_" + resource), "no ore " + resource);
        // `more` is searched by field name, so a misspelt field in a record shows up here as one
        // that the code doesn't name.
        for (auto& [field, value] : record.more)
            expect(isNamed(field.text()), "nobody reads " + field.text());
        if (auto weapon = record.more.get("primaryweapon").text(); !weapon.empty())
            expect(Data->gadgets.find(weapon), "no weapon " + weapon);
        if (record.type == "tarrow" || record.type == "kolv") {
            Dict keys = record.more.get("keys").dict();
            // Only a kolv whose primary weapon is "turrets" may come without keys; a tarrow always
            // needs some.
            bool fights = record.type == "tarrow" || record.more.get("primaryweapon").text() != "turrets";
            expect(!keys.empty() || !fights, "no keys for the options");
            for (auto& [key, title] : keys) {
                // The action's name joins record and key: the key "fire" in a record "x" needs the
                // action "x_fire".
                expect(input().hasAction(id + "_" + key.text()), "no action " + id + "_" + key.text());
                expectText(title.text());
            }
        }
        for (auto& change : record.propertychanges) {
            // These changes are tried on a fresh MapArchetype, whose set() tells whether it knows
            // the name. They skip the checks below, which look for the key in Data.
            if (change.keyClass == "archetype") {
                expect(MapArchetype().set(change.keyName, change.value), "no mine has a " + change.keyName);
                continue;
            }
            // The value may stand under the plain key or under team1's. Keys of the class "world"
            // are let through without one, but the code must still name them.
            expect(Data->has(change.key) || Data->has("team1.", change.key) || change.keyClass == "world",
                   change.key + " has no start value");
            expect(isNamed(change.key), "nobody reads " + change.key);
        }
    }
    // Checks the icon and the texts that the upgrade tree shows.
    void checkLook(const Upgrade& record) {
        // players can't choose a hidden mode
        if (record.type == "gamemode" && record.more.get("hidden")) return;
        // A record that shadows another is shown with the other's icon and texts, so those are
        // looked for instead of its own.
        auto other = record.more.get("shadowing").text();
        std::string shown = other.empty() ? id : other;
        expect(Texture::exists("content/icons/" + shown), "no icon");
        for (auto part : {".title", ".desc"}) expectText("upgrades." + shown + part);
        for (auto& slot : record.takeslots) // a slot for a supplement is shown with the gadget's name
            if (!slot.ends_with("supplement")) expectText("gadget.slot." + slot);
        // Hidden changes need no text; a visible change of laser.dps needs "properties.laser.dps".
        for (auto& change : record.propertychanges)
            if (!change.hidden) expectText("properties." + change.key);
    }
    // Relies on translated() giving back the key itself when it finds no text.
    void expectText(const std::string& key) { expect(translated(key) != key, "no text " + key); }

    std::string id;
    Names slots, limits;
};

// A run in which nothing has been bought yet.
struct Start : Game {
    // Without files the run uses the game's own data; otherwise the given pairs of file name and
    // content go into a project made for the test.
    explicit Start(std::initializer_list<std::pair<std::string, std::string>> files = {})
        : Game(1, files.size() ? projectWith("references", files) : Files::besideProgram("kolv-tests")) {
        makeServices(*this);
        Level->loadout = Loadout::default_();
        GameWorld->prepareCleanData();
        // missingValues accepts a property under either of these two owners.
        for (auto owner : {"team1", "player1"}) GameWorld->updateAvailableUpgrades(owner);
    }
};

// Properties such as ".laser.dps" that the code reads but no data file creates. Those that the code itself
// writes, or reads only if they exist, are left out.
Ids missingValues() {
    // A key quoted in a PROVIDERS call anywhere excuses all its reads. Quotes in CAREFUL calls are
    // passed over, and a key without a leading dot is reported only from a READERS call.
    const Names PROVIDERS{
        "Data->apply", "Data->changeByInt", "Data->event", "Data->localEvent", "Data->has", "write", "keep"},
        CAREFUL{"", "Data->ofOr", "Data->listen", "Data->follow", "for", "if"},
        READERS{"Data->real", "Data->whole", "Data->flag", "Data->text", "Data->of"};
    Names provided, classes, present, missing;
    // Needs a pass of its own, since the file that writes a key may come after the one that reads
    // it.
    for (auto& quote : code())
        if (PROVIDERS.contains(quote.call)) provided.insert(lowerCase(quote.text));
    for (auto [id, record] : Data->gadgets)
        for (auto& change : record->propertychanges) classes.insert(change.keyClass);
    for (auto [key, value] : Data->all()) present.insert(key);
    // a longer key that begins with `key` will do as well, such as "map.hardnessmultiplier1"
    auto isThere = [&](const std::string& key) {
        // In a sorted set, the first key not less than `key` is also the first that begins with
        // it, if there is one, so a single look is enough.
        auto found = present.lower_bound(key);
        return found != present.end() && found->starts_with(key);
    };
    for (auto& quote : code()) {
        std::string key = lowerCase(quote.text);
        // The search starts at 1 to skip a leading dot: in ".laser.stun" it finds the dot at 6,
        // and the five letters between are the class "laser". Empty strings, and parts such as
        // "laser.", drop out below.
        size_t dot = key.find('.', 1);
        if (dot == key.npos || dot + 1 == key.size() || provided.contains(key) ||
            CAREFUL.contains(quote.call))
            continue;
        // A key with a leading dot lacks its owner, so "team1" and "player1" are put in front. It
        // counts only if some gadget changes a property of its class, which keeps out other
        // strings that begin with a dot.
        if (key[0] != '.') {
            if (READERS.contains(quote.call) && !isThere(key))
                missing.insert(key + " has no line: " + quote.file);
        } else if (classes.contains(key.substr(1, dot - 1)) && !isThere("team1" + key) &&
                   !isThere("player1" + key))
            missing.insert("no record brings " + key + " into being: " + quote.file);
    }
    // The set has sorted the messages and dropped repeats; a key missing in two files still gives
    // two, as the file is part of the message.
    return Ids(missing.begin(), missing.end());
}
} // namespace

TEST_CASE("scenes, icons, texts, limits, slots and properties that the data names are there") {
    Start game;
    // Comparing joined text instead of a count makes a failure print all the faults.
    CHECK(joined(RecordCheck().faults, "\n") == "");
    for (auto [key, value] : Data->gameProperties) CHECK_MESSAGE(isNamed(key), "nobody reads " << key);
}

TEST_CASE("each world has its land, its palettes and its monsters") {
    Start game;
    // A value that is no list is treated as a list of one.
    for (auto [key, value] : Data->gameProperties)
        for (auto& name : value.isList() ? value.list() : List{value}) {
            CAPTURE(key);
            CAPTURE(name.text());
            if (key.starts_with("palettes.")) {
                // What follows "palettes." is the name of the world.
                CHECK(sceneExists(Data->worldScene(key.substr(key.find('.') + 1))));
                CHECK(Texture::exists(Style->getPalettePath(name.text())));
            }
            if (key.starts_with("monstersbyworld.")) CHECK(MonsterKind::named(name.text()));
        }
}

TEST_CASE("every property that the code reads has a start value, or an upgrade that sets it") {
    Start game;
    CHECK(joined(missingValues(), "\n") == "");
}

TEST_CASE("everything that hurts monsters has an icon for the statistics after a run") {
    Start game;
    for (auto& quote : code()) {
        bool hurts = quote.call.ends_with("->hit") || quote.call == "hitMonster" ||
                     quote.call == "hit_monster" || quote.call.ends_with("sustainIntervalDamage");
        if (!hurts || quote.text.empty() || quote.file.starts_with("content/map/")) continue;
        if (quote.text != "spirestuntrap3") // this trap only stuns
            CHECK_MESSAGE(Texture::exists("content/icons/" + quote.text), quote.text);
    }
    // the bomb must have no icon, so that the statistics leave it out: it kills more than all weapons
    // together
    CHECK(!Texture::exists("content/icons/cobaltbomb"));
}

TEST_CASE("the check of data files reports each name that leads nowhere") {
    // the file without the lines that name this property
    auto without = [](const char* file, const char* property) {
        auto lines = split(*Files::besideProgram("kolv-tests").game.readText(file), "\n");
        // Drops the lines from the data only; the code still reads the property, so missingValues
        // has something to find.
        std::erase_if(lines, [=](auto& line) { return line.find(property) != line.npos; });
        return joined(lines, "\n");
    };
    // Good names stand among the bad ones: "mining", "cellar" and laser.dps must bring no fault.
    Start game({{"upgrades.yaml", without("upgrades.yaml", " laser.stun") + R"(faulty:
  predecessors: [laser]
  limit: [nowhere, mining]
  takeslots: [pocket, cellar]
  flavour: sour
  cost: gold=3
  scenes:
    roof: content/Nothing
  propertychanges:
    - laser.dbs+=5
    - laser.dps+=5

)"},
                {"properties.yaml", without("properties.yaml", "timebetweenmonsters")}});
    Ids found = RecordCheck().faults;
    std::erase_if(found, [](auto& fault) { return !fault.starts_with("faulty: "); });
    // The order is that of the checks in check() and then checkLook(). The one misspelt laser.dbs
    // appears three times: no start value, no reader and no text.
    CHECK(found ==
          Ids({"faulty: no place roof", "faulty: no scene content/Nothing", "faulty: nothing opens nowhere",
               "faulty: no slot pocket", "faulty: no ore gold", "faulty: nobody reads flavour",
               "faulty: laser.dbs has no start value", "faulty: nobody reads laser.dbs", "faulty: no icon",
               "faulty: no text upgrades.faulty.title", "faulty: no text upgrades.faulty.desc",
               "faulty: no text gadget.slot.pocket", "faulty: no text properties.laser.dbs"}));
    CHECK(joined(missingValues(), "\n") ==
          joined({"monsters.timebetweenmonsters has no line: content/monster/waves/Wave.cpp",
                  "no record brings .laser.stun into being: content/weapons/laser/LaserWeapon.cpp"},
                 "\n"));
}
