// Players must be able to get everything in the game's records: in the hall, as a find, by buying it, or by
// meeting it.
#include "content/monster/MonsterKind.h"
#include "content/monster/waves/WaveGenerator.h"
#include "content/weather/WeatherSystem.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tree.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "game/loadout/LoadoutTarrow.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include "tests/data/Quotes.h"
#include <set>

namespace {
using Names = std::set<std::string, std::less<>>;

// Runs on the game's real data files. `text` needs the file to exist, as it takes the result
// without a check.
struct Progressed : Game {
    Progressed() {
        makeServices(*this);
        GameWorld->init();
    }
    std::string text(const char* file) { return *settings.files.game.readText(file); }
};

// The set is sorted, so a check can compare the result with one fixed text.
std::string listed(const Names& names) { return joined(Ids(names.begin(), names.end()), " "); }
// Without a slash `rfind` gives npos, and npos + 1 is 0, so the whole path is returned.
std::string lastOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Names that the code and the data files ask for, except for the tables that list everything.
Names wanted(Progressed& game) {
    Names all;
    for (auto& quote : quotesOf(game.settings.files.game))
        if (quote.file != "systems/data/Content.h") all.insert(quote.text);
    // Files are cut into words at each sign other than a letter, digit or underscore.
    // "content/gadgets/Suit" gives three names, so the last part of a path counts as asked for.
    for (auto file : {"upgrades.yaml", "assignments.yaml", "properties.yaml"}) {
        std::string word;
        // The added line feed ends a word that stands at the very end of the file.
        for (char sign : game.text(file) + "\n") {
            if (std::isalnum(static_cast<unsigned char>(sign)) || sign == '_')
                word += sign;
            else if (!word.empty())
                all.insert(std::exchange(word, ""));
        }
    }
    return all;
}

// The limits that all game modes open for players.
Names limitsOfAllModes() {
    Names limits{"versus-iron"}; // its mode opens this one only once the level is built
    // Prepares a level for one mode with one setting and two Tarrows in the same team, then adds
    // the limits this opened. `limits` grows over all calls, as it is enough if a single mode
    // opens a limit.
    auto prepare = [&](const std::string& mode, std::string_view key, const std::string& value) {
        LevelStartData data{.loadout = Loadout::default_()};
        data.loadout->modeId = mode;
        data.loadout->modeConfig.set(key, value);
        for (auto player : {"player1", "player2"}) {
            data.loadout->tarrows.push_back(std::make_shared<LoadoutTarrow>());
            data.loadout->tarrows.back()->playerId = player;
            data.loadout->tarrows.back()->teamId = "team1";
        }
        GameWorld->prepareLevelStart(data);
        for (auto& limit : GameWorld->upgradeLimits) limits.emplace(plainOf(limit));
    };
    for (auto& mode : Data->loadoutGameModes)
        prepare(mode, Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-small");
    for (auto& variant : Data->loadoutPrestigeModeVariants)
        prepare("prestige", Const::MODE_CONFIG_PRESTIGE_VARIANT, variant);
    // Only unlocked assignments and elements count here, so `winAll` has to run before this
    // function.
    for (auto& id : GameWorld->unlockedAssignments) prepare("assignments", Const::MODE_CONFIG_ASSIGNMENT, id);
    // Unlocked elements with "-battle" in their id serve as limits themselves.
    for (auto& id : GameWorld->unlockedElements)
        if (id.find("-battle") != id.npos) limits.insert(id);
    return limits;
}

// Unlocks the modes "assignments" and "versus", then wins runs until they unlock nothing more.
void winAll() {
    for (auto mode : {"assignments", "versus"}) GameWorld->unlockElement(mode);
    // Goes on until a full round over all modes and gadgets adds no element, as one unlock may
    // make another possible.
    for (size_t before = 0; before != GameWorld->unlockedElements.size();) {
        before = GameWorld->unlockedElements.size();
        for (auto& mode : Data->loadoutGameModes)
            for (auto& gadget : Data->loadoutGadgets) {
                Level->loadout = Loadout::default_();
                Level->loadout->modeId = mode;
                Level->loadout->kolvs[0]->primaryGadgetId = gadget;
                GameWorld->prepareUnlockables();
                // Loops over a copy, so that unlocking can't change the list under the loop.
                for (auto& id : Ids(GameWorld->unlockableElements)) GameWorld->unlockElement(id);
            }
    }
}

// Finds step by step what players can get in some run, as each thing may bring slots, limits or a weapon for
// others.
class Reach {
public:
    // These sets only grow, so the search has to end. Slots are never used up either: the question
    // is whether a thing can be had in some run, not whether all fit into one.
    Names had, limits = limitsOfAllModes(), slots;

    Reach() {
        // What players can pick in the hall: the entries of these lists that are unlocked.
        for (auto list :
             {&Data->loadoutTarrows, &Data->loadoutKolvs, &Data->loadoutGadgets, &Data->loadoutGameModes})
            std::ranges::copy_if(*list, std::inserter(chosen, chosen.end()),
                                 [](auto& id) { return GameWorld->isUnlocked(id); });
        // Starts at 1, as `had` is still empty and 0 would end the loop before its first round.
        // The rounds repeat because a later record may open one that was passed over before.
        for (size_t before = 1; before != had.size();) {
            before = had.size();
            for (auto table : {&Data->gadgets, &Data->upgrades, &Data->rewards})
                for (auto [id, record] : *table)
                    if (!had.contains(id) && isOpen(id, *record)) take(id, *record);
        }
    }

private:
    // Limits and slots have to be met by every record. After that the type decides: finds are
    // open, rewards have to be unlocked, other types have to be chosen, and records without a type
    // need their predecessors.
    bool isOpen(const std::string& id, const Upgrade& record) const {
        auto isHad = [this](auto& other) { return had.contains(other); };
        // A supplement may name itself as its limit, which then counts as open. An empty list of
        // limits or slots is always met.
        if (!std::ranges::all_of(record.limit,
                                 [&](auto& limit) {
                                     return (limit == id && record.type == "supplement") ||
                                            limits.contains(limit);
                                 }) ||
            !std::ranges::all_of(record.takeslots, [this](auto& slot) { return slots.contains(slot); }))
            return false;
        if (record.type == "gadget" || record.type == "supplement") return true; // players get these as finds
        if (record.type == "reward") return holds(GameWorld->unlockedRewards, id);
        if (!record.type.empty()) return chosen.contains(id);
        // With no predecessors at all, `any_of` gives false and `all_of` gives true.
        return record.predecessorsany ? std::ranges::any_of(record.predecessors, isHad)
                                      : std::ranges::all_of(record.predecessors, isHad);
    }
    void take(const std::string& id, const Upgrade& record) {
        had.insert(id);
        slots.insert(record.addslots.begin(), record.addslots.end());
        limits.insert(record.unlockslimits.begin(), record.unlockslimits.end());
        // Choosing a Kolv brings its main weapon. The weapon is then open in `isOpen`, and once it
        // is taken, so are the upgrades that name it as predecessor.
        if (record.type == "kolv") chosen.insert(record.more.get("primaryweapon").text());
    }
    Names chosen;
};
} // namespace

TEST_CASE("every Tarrow, Kolv, gadget, supplement, reward and upgrade can be had in some run") {
    Progressed game;
    winAll();
    // the bunker is hidden: only mods offer it
    Data->registerKolv("kolv5"), GameWorld->unlockElement("kolv5");
    // Has to come after all unlocking, as the constructor does the whole search with what is
    // unlocked at that moment.
    Reach reach;
    Names missing;
    // Variants are checked by their unlock alone, as they are no records of the three tables
    // below.
    for (auto& variant : Data->loadoutPrestigeModeVariants)
        if (!GameWorld->isUnlocked(variant)) missing.insert(variant);
    for (auto table : {&Data->gadgets, &Data->upgrades, &Data->rewards})
        for (auto [id, record] : *table)
            if (!reach.had.contains(id)) missing.insert(id);
    INFO("A Kolv, Tarrow or mode is also had if \"everybody: elements:\" in properties.yaml names it.");
    // The list has to match exactly, so the test also fails when one of these two becomes
    // available.
    CHECK(listed(missing) == "colonization coop"); // both modes are hidden
}

TEST_CASE("every assignment and every special rule is offered") {
    Progressed game;
    Names rules, missing;
    // A rule is offered if it is a run modifier, whose record has "worldmodifier" in front of the
    // name, or if some assignment uses it.
    for (auto& rule : Data->RUN_MODIFIERS) rules.insert("worldmodifier" + rule);
    for (auto [id, assignment] : Data->assignments) {
        rules.insert(assignment->worldModifiers.begin(), assignment->worldModifiers.end());
        if (!holds(GameWorld->unlockedAssignments, id)) missing.insert(id);
    }
    for (auto [id, record] : Data->worldModifiers)
        if (!rules.contains(id)) missing.insert(id);
    CHECK(listed(missing) == "");
}

TEST_CASE("every monster comes in a wave of some land, and every weather occurs in one") {
    Progressed game;
    Level->loadout = Loadout::default_();
    GameWorld->prepareCleanData();
    auto waves = game.root()->add(make<WaveGenerator>());
    Names monsters;
    std::set<int> weathers;
    for (auto [key, breeds] : Data->gameProperties) {
        if (!key.starts_with("monstersbyworld.")) continue;
        Ids land = breeds.as<Ids>();
        // A group only counts for a land that has all of its monsters. One foreign breed rules out
        // the whole group there.
        for (auto& part : waves->allSnippets)
            if (std::ranges::all_of(part.monsters, [&](auto& breed) { return holds(land, breed); }))
                monsters.insert(part.monsters.begin(), part.monsters.end());
        // The part of the key behind the dot names the world, whose scene is built just to ask its
        // weather system.
        auto world = makeScene(Data->worldScene(key.substr(key.find('.') + 1)));
        auto sky = world->descendant<WeatherSystem>("WeatherSystem");
        sky->ClearPercentage = 0;
        for (int weather : sky->getPotentialWeathers()) weathers.insert(weather);
        // The scene was never added to the tree, so it is freed by hand.
        world->free();
    }
    Names missing;
    for (auto& kind : MonsterKind::all()) {
        if (!monsters.contains(kind.breed)) missing.emplace(kind.breed);
        // `monsterNames` is indexed by the kind's number. If two kinds share a number, both find
        // the same name, and at least one of them doesn't match its breed.
        auto owner = content::monsterNames[size_t(kind.type)];
        CHECK_MESSAGE(owner == kind.breed, kind.breed, " and ", owner,
                      " have the same number. The next free one is ", content::monsterNames.size());
    }
    INFO("A monster comes if a land of \"monstersbyworld\" in properties.yaml and a group in wavepart.txt "
         "name it.");
    CHECK(listed(missing) == "burrower rock scarabarm"); // these monsters only appear together with others

    // A special rule can also bring a weather, by writing its number to this property.
    for (auto [id, record] : Data->worldModifiers)
        for (auto& change : record->propertychanges)
            if (change.key == "world.forcedweatherid") weathers.insert(change.value.as<int>());
    // The two sides have to differ: every weather must occur, except for the windstorm, which must
    // not. The loop ends at ACID_RAIN, so a weather with a higher number would go unchecked.
    for (int weather = 0; weather <= WeatherSystem::ACID_RAIN; ++weather)
        CHECK_MESSAGE(weathers.contains(weather) != (weather == WeatherSystem::WINDSTORM),
                      weather); // windstorms only come in mods
}

TEST_CASE("caves, pets, critters, hints and achievements: something in the game asks for each") {
    Progressed game;
    Names names = wanted(game), missing;
    // `name` is the exact text that has to be asked for, and `shown` is what the list of missing
    // things calls it.
    auto expect = [&](const std::string& name, const std::string& shown) {
        if (!names.contains(name)) missing.insert(shown);
    };
    Names caves;
    for (auto& [id, scene] : content::CAVE_SCENES) caves.emplace(scene);
    // A special cave has to be asked for by its id elsewhere, as `wanted` leaves out the table it
    // stands in. For the ordinary caves above, standing in the table is enough.
    for (auto& [id, scene] : content::SPECIAL_CAVE_SCENES)
        caves.emplace(scene), expect(std::string(id), std::string(id));
    // Three slashes mean a scene directly in the cave's own folder. Scenes that lie deeper aren't
    // expected in a table.
    for (auto& scene : scenesIn("content/caves"))
        if (scene.ends_with("Cave") && std::ranges::count(scene, '/') == 3 && !caves.contains(scene))
            missing.insert(lastOf(scene));
    for (auto& scene : scenesIn("content/pets"))
        if (std::ranges::count(scene, '/') == 3) expect(lowerCase(lastOf(scene)), lastOf(scene));
    for (auto& scene : scenesIn("content/critters")) expect(lastOf(scene), lastOf(scene));
    for (auto& [id, scene] : content::TUTORIAL_SCENES) expect(std::string(id), std::string(id));
    // The id stands between "achievement.", which has 12 characters, and the next dot or comma. A
    // line such as "achievement.win.title" gives "win", and the code has to ask for "WIN".
    for (auto& line : split(game.text("systems/localization/translations/localization_en_US.csv"), "\n"))
        if (line.starts_with("achievement.")) {
            std::string id = line.substr(12, line.find_first_of(".,", 12) - 12);
            expect(upperCase(id), id);
        }
    // "Achievement_" has 12 characters too. What follows it in the scene's name has to be asked
    // for as it is written.
    for (auto& scene : scenesIn("content/achievements"))
        if (auto at = scene.find("Achievement_"); at != scene.npos)
            expect(scene.substr(at + 12), lastOf(scene));
    INFO("Caves and hints stand in systems/data/Content.h.");
    // Only sandboxes and mods use these two.
    CHECK(listed(missing) == "Pet9 TeleportCave");
}
