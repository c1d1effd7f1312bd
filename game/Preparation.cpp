// Prepares a run from its loadout: limits, map archetype, world and palette.
#include "game/Preparation.h"
#include "engine/io/Packing.h"
#include "engine/net/Call.h"
#include "engine/scene/Scene.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Listeners.h"
#include "game/SaveGame.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/telemetry/Backend.h"

namespace {
constexpr std::string_view SOURCE = "GameWorld.prepareLevelStart";

// Starts from the current value, so several changes of one key build on each other.
void changeMine(MapArchetype& map, const PropertyChange& change) {
    map.set(change.keyName, change.getChangedValue(map.get(change.keyName)));
}
// Rounds down after each factor, so the order of the factors matters.
void scale(int& cells, double factor) { cells = cut(cells * factor); }

// A team without Tarrows doesn't appear in the result.
std::map<std::string, int> tarrowsByTeam(const Loadout& loadout) {
    std::map<std::string, int> counts;
    for (auto& tarrow : loadout.tarrows) ++counts[tarrow->teamId];
    return counts;
}

// More players need a bigger mine: wider, but above all deeper, with thicker layers.
void growForPlayers(MapArchetype& map, int players) {
    if (players < 2) return;
    // Each player after the first adds 0.15, up to 0.5, which the fifth player reaches. With three
    // players `more` is 0.3: the tile count grows by the factor 1.3, the width by 1.18 and the
    // depth by 1.36.
    double more = std::min((players - 1) * 0.15, 0.5);
    map.maxTileCountDeviation += more;
    scale(map.tileCount, 1 + more);
    scale(map.width, 1 + 0.6 * more);
    scale(map.depth, 1 + 1.2 * more);
    map.firstBiomeSize *= 1 + 2 * more;
    map.biomeMaxSize *= 1 + more;
    map.biomeSizeMultiplier *= 1 + 0.5 * more;
    map.biomeSizeAddition *= 1 + more;
}

// The palette of a run. The seed decides, so that a repeated run has the same colours.
std::string paletteOf(const std::string& worldId) {
    auto listed = Data->gameProperties.find("palettes.", worldId);
    if (!listed) return "";
    // A single palette may be listed as a plain value and is then treated as a list of one.
    List names = listed->isList() ? listed->list() : List{*listed};
    // Seed 17 with five names picks index 2. The check for an empty list also prevents a division
    // by zero, and the cast keeps the index in range for a negative seed.
    return names.empty() ? "" : names[size_t(Level->levelSeed) % names.size()].text();
}

// How many power cores a mine may hold: one, and more with each of the rewards named here.
int mostSupplements() {
    int most = 1;
    for (auto [reward, more] : {std::pair("rewardweaponsupplements", 1),
                                {"rewardtarrowsupplements", 1},
                                {"rewardgadgetsupplements", 5}}) {
        // A reward counts only while it is enabled; one that is listed with another status adds
        // nothing. With all three the limit is 1 + 1 + 1 + 5 = 8.
        auto status = GameWorld->assignmentRewardStatus.find(reward);
        if (status != GameWorld->assignmentRewardStatus.end() && status->second == Unlocks::ENABLED)
            most += more;
    }
    return most;
}
} // namespace

// The owner is a team or a player, and the id joins both parts, such as `team1.carry`. Closing
// must name the same owner as opening, or it addresses another limit.
void openLimit(const std::string& owner, std::string_view limit) {
    std::string id = owner + "." + std::string(limit);
    if (!GameWorld->isUpgradeLimitAvailable(id)) GameWorld->setUpgradeLimitAvailable(id);
}
void closeLimit(const std::string& owner, std::string_view limit) {
    GameWorld->removeAvailableUpgradeLimit(owner + "." + std::string(limit));
}
// A name that isn't a plain id is not loaded at all. In that case, and if loading finds nothing,
// the caller gets a default archetype, so the result can be used without a check.
MapArchetype mineNamed(const std::string& archetype) {
    auto found = Utils::isPlainId(archetype) ? MapArchetype::load(archetype) : std::nullopt;
    return found.value_or(MapArchetype());
}
// A world without an entry leaves the allowed types as they are.
void setMonstersOf(const std::string& worldId) {
    if (auto kinds = Data->gameProperties.find("monstersbyworld.", worldId))
        Data->apply("monsters.allowedtypes", *kinds);
}

// ---- on the host, before the mine is made ----

void GameWorldService::prepareLevelStart(LevelStartData& startData) {
    Loadout& loadout = *startData.loadout;
    // The level and the start data share one loadout, so the world and palette chosen further down
    // appear in both.
    Level->loadout = startData.loadout;
    prepareCleanData(&startData);
    if (!startData.savegame) {
        // The copy goes through the serialized form to be independent of the loadout, which
        // changes below. It is taken before a random world is drawn, so a world left open stays
        // open in the remembered loadout.
        auto last = std::make_shared<Loadout>();
        last->deserialize(loadout.serialize());
        setLastLoadoutsByMode("last", last);
    }

    for (auto& kolv : loadout.kolvs)
        for (auto limit : {"primaryweapon", "kolvhealth", "between_waves"}) openLimit(kolv->teamId, limit);
    for (auto& tarrow : loadout.tarrows)
        for (auto limit : {"mining", "carry"}) openLimit(tarrow->playerId, limit);
    // Counts by team: two teams with one Tarrow each don't get this limit.
    for (auto& [team, count] : tarrowsByTeam(loadout))
        if (count > 1) openLimit(team, "multipletarrows");

    // Only prestige runs use the orders of caves and finds that players have chosen: their mode switches them
    // on.
    useCustomCaveOrder = useCustomGadgetOrder = useCustomSupplementOrder = false;
    // Must run before the palette and the power cores are settled below, as it may still choose
    // the world and the archetype.
    prepareMode(startData);

    if (!startData.savegame) // a saved run already has its rewards
        for (auto& [reward, status] : assignmentRewardStatus)
            if (status == Unlocks::ENABLED)
                for (auto& kolv : loadout.kolvs) addUpgrade(reward, kolv->teamId);
    if (loadout.palette.empty()) loadout.palette = paletteOf(loadout.worldId);
    // Only ever lowers the number. An archetype with five power cores keeps two if just the weapon
    // reward is enabled.
    if (auto& map = startData.mapArchetype) map->powercores = std::min(map->powercores, mostSupplements());

    Audio->updateTrackList();
    prepareUnlockables();
    // A continued run stops here: it isn't counted again, gets no new id and isn't reported as
    // started.
    if (startData.savegame) return;
    // Raised before the save, so that the stored progress already counts this run.
    ++runCount;
    SaveGame->saveRollingMetaState();
    runId = makeUuid();
    Backend->event("run_started", {{"loadout", loadout.serialize()},
                                   {"runCount", runCount},
                                   {"unlockedElements", unlockedElements},
                                   {"release", buildType == Const::FULL && !qaOptions && !devMode}});
}

// The record of a mode may name the mine, and the scene of the mode may change the start data.
void GameWorldService::prepareMode(LevelStartData& startData) {
    const Loadout& loadout = *startData.loadout;
    const std::string& id = loadout.modeId;
    auto& map = startData.mapArchetype;
    // A mine named by the record replaces an archetype that came with the start data.
    if (std::string mine = traitOf(id, "maparchetype").text(); !mine.empty()) map = mineNamed(mine);
    // The scene is made only to ask it for its changes and is freed at once. A mode with a scene
    // skips the regular preparation in this chain; one without a scene gets it unless it is
    // unknown or has the trait `onlymine`.
    if (Node* scene = sceneExists(GameMode::sceneOf(id)) ? makeScene(GameMode::sceneOf(id)) : nullptr) {
        if (auto mode = as<GameMode>(scene)) mode->prepareRun(startData);
        scene->free();
    } else if (!Data->gadgets.find(id))
        Logger->info("unknown game mode", SOURCE, id);
    else if (!traitOf(id, "onlymine"))
        prepareRegularLevelStart(startData);

    // Comes after the scene and the regular preparation, so the changes of the record apply to
    // whichever archetype they left.
    if (map) {
        for (auto& line : traitOf(id, "archetypechanges").as<Ids>()) changeMine(*map, PropertyChange(line));
        if (teamsIn(id) > 1) map->doubleKolvMap = true;
    }
    for (auto& kolv : loadout.kolvs)
        for (auto& limit : traitOf(id, "upgradelimits").as<Ids>()) openLimit(kolv->teamId, limit);
    // The preparers come last and so see, and can override, everything that the mode has set.
    tree().each<RunPreparer>("gamemodes-prepare",
                             [&](auto& preparer) { preparer.prepareGameMode(id, startData); });
}

void GameWorldService::prepareRegularLevelStart(LevelStartData& startData) {
    Loadout& loadout = *startData.loadout;
    for (auto& kolv : loadout.kolvs)
        for (auto limit : {"hostile", "wavemeter", "kolvhealth"}) openLimit(kolv->teamId, limit);

    auto& map = startData.mapArchetype;
    // An archetype chosen earlier wins over the one in the mode's configuration.
    if (!map) map = mineNamed(loadout.modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-medium"));
    auto difficulty = loadout.difficultyByTeamId.find("map");
    // Each point of difficulty takes a tenth of the original rate: 2 gives the factor 0.8, and a
    // negative value raises the rate.
    if (difficulty != loadout.difficultyByTeamId.end()) map->cobaltRate *= 1 - 0.1 * difficulty->second;
    int players = 0;
    // The largest team decides, not the total: teams of three and one grow the mine as for three
    // players.
    for (auto& [team, count] : tarrowsByTeam(loadout)) players = std::max(players, count);
    growForPlayers(*map, players);

    if (loadout.worldId.empty()) loadout.worldId = getNextRandomWorldId();
    setMonstersOf(loadout.worldId);
    // Follows the growth for players, so that modifiers act on the mine in its final size.
    prepareWorldModifiers(startData);
}

// No world comes again before all unlocked ones have had their turn, and none twice in a row.
std::string GameWorldService::getNextRandomWorldId() {
    Ids candidates;
    for (auto id : {"world1", "world2", "world3", "world4", "world5", "world7"})
        if (isUnlocked(id)) candidates.push_back(id);
    if (candidates.size() > 1) {
        // Once the history is as long as the list of candidates, it shrinks to the last world.
        // With worlds 1, 2 and 3 unlocked and played in this order, only 3 is barred next.
        // Otherwise the history is shorter than the list, so erasing its worlds always leaves a
        // candidate.
        if (candidates.size() <= lastWorldIds.size()) lastWorldIds = {lastWorldIds.back()};
        for (auto& id : lastWorldIds) std::erase(candidates, id);
    }
    // With a single unlocked world the history is ignored and that world repeats. With none,
    // `world1` is used even though it is locked.
    std::string next = candidates.empty() ? "world1" : Program::current->random.pick(candidates);
    lastWorldIds.push_back(next);
    return next;
}

void GameWorldService::prepareWorldModifiers(LevelStartData& startData) {
    Loadout& loadout = *startData.loadout;
    auto& map = startData.mapArchetype;
    for (auto& id : loadout.modeConfig.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>()) {
        // World modifiers are searched before versus modifiers, and an id found in neither is
        // skipped.
        auto modifier = Data->find(Data->worldModifiers, id);
        if (!modifier) modifier = Data->find(Data->versusModifiers, id);
        if (!modifier) continue;

        for (auto& change : modifier->propertychanges) {
            // Changes of the archetype go to the mine, those of the two shared classes are applied
            // once, and those of a team's properties are applied for each Kolv under its team id.
            if (change.keyClass == "archetype" && map)
                changeMine(*map, change);
            else if (change.keyClass == "resourcemodifiers" || change.keyClass == "world")
                Data->applyPropertyChange(change);
            else
                for (auto& kolv : loadout.kolvs) Data->applyPropertyChange(change.instanced(kolv->teamId));
        }
        // These two limits were opened under player ids, the others under team ids, so they have
        // to be closed in separate loops.
        auto isPlayers = [](auto& limit) { return limit == "mining" || limit == "carry"; };
        Ids erased = modifier->more.get("eraseupgradelimits").as<Ids>();
        // Opens before it closes: a limit that one modifier names in both lists ends up closed.
        for (auto& kolv : loadout.kolvs) {
            for (auto& slot : modifier->addslots) availableTechSlots.push_back(kolv->teamId + "." + slot);
            for (auto& limit : modifier->more.get("upgradelimits").as<Ids>()) openLimit(kolv->teamId, limit);
            for (auto& limit : erased)
                if (!isPlayers(limit)) closeLimit(kolv->teamId, limit);
        }
        for (auto& tarrow : loadout.tarrows)
            for (auto& limit : erased)
                if (isPlayers(limit)) closeLimit(tarrow->playerId, limit);
        loadout.globalAreaOverrides.merge(modifier->more.get("globalareaoverrides").dict(), true);
    }
}

// ---- on every peer, once everything is in the level ----

void GameWorldService::levelInitialized() {
    const Loadout& loadout = *Level->loadout;
    auto teams = Level->teams;
    // Only the host sets the starting values. Health starts at the team's own maximum, and the
    // stock of resources is for developer mode.
    if (Network->isServer())
        for (auto& team : teams) {
            Data->apply(team, ".kolv.health", Data->of(team, ".kolv.maxhealth"));
            if (!devMode) continue;
            Data->apply(team, ".inventory.iron", 500);
            Data->apply(team, ".inventory.water", 50);
            Data->apply(team, ".inventory.sand", 20);
        }

    auto addToAll = [&](const std::string& id) {
        for (auto& team : teams) addUpgrade(id, team);
    };
    // Upgrades that exist only in one game mode name this mode as their predecessor, so it is added like an
    // upgrade.
    for (auto [id, record] : Data->upgrades)
        if (holds(record->predecessors, loadout.modeId)) {
            // One match is enough. Without the break the mode would be added again for each
            // upgrade that names it.
            addToAll(loadout.modeId);
            break;
        }
    for (auto& team : teams)
        for (auto& element : unlockedElements)
            if (element.find("-battle") != element.npos) openLimit(team, element);
    // Runs after the limits above are opened, since these affect which upgrades a team can get.
    for (auto& team : teams) updateAvailableUpgrades(team);

    // The property changes and limits of the modifiers were applied before the mine was made.
    // Their gadgets and upgrades follow here, and only for modes with this trait.
    if (traitOf(loadout.modeId, "runmodifiers"))
        for (auto& id : loadout.modeConfig.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>()) {
            auto modifier = Data->find(Data->worldModifiers, id);
            if (!modifier) continue;
            // Ids that the tables don't know are skipped, here and for the upgrades below.
            for (auto& gadget : modifier->more.get("gadgets").as<Ids>())
                if (Data->gadgets.find(gadget)) addToAll(gadget);
            for (auto& upgrade : modifier->more.get("upgrades").as<Ids>())
                if (Data->upgrades.find(upgrade)) addToAll(upgrade);
        }
    // The host adds assignment rewards and tells the clients; a loaded run already contains them.
    if (Network->isServer() && !SaveGame->currentLoadingSavegame) addAssignmentRewardUpgrades();
    prepareUnlockables();
    // The mode comes last, so it finds the upgrades of this method already added.
    if (auto mode = as<GameMode>(Level->mode)) mode->afterInitialized();
}
