// Unlocking: what a run can unlock, what comes next, and what everybody has from the start.
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/GadgetPlace.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

// ---- unlocking a single thing ----

static void addTo(Ids& ids, const std::string& id) {
    // The lists of unlocks are used as sets that keep their order, so unlocking something twice
    // changes nothing.
    if (!holds(ids, id)) ids.push_back(id);
}

// Moves an id from what can be unlocked to what is unlocked. Returns the id if it is new and an
// empty text if it was unlocked before, so a caller can tell whether anything happened.
std::string GameWorldService::unlockElement(const std::string& id) {
    if (isUnlocked(id)) return "";
    unlockedElements.push_back(id);
    std::erase(unlockableElements, id);
    return id;
}
void GameWorldService::unlockSkin(const std::string& tarrowId, const std::string& skinId) {
    addTo(unlockedSkins[tarrowId], skinId);
}
void GameWorldService::unlockPet(const std::string& id) { addTo(unlockedPets, id); }
void GameWorldService::unlockAssignment(const std::string& id) { addTo(unlockedAssignments, id); }
void GameWorldService::unlockReward(const std::string& id) { addTo(unlockedRewards, id); }

// Gives the entry after `id` in its row: "world5" gives "world7", and "world7", the last, gives an
// empty text. The row of map sizes has four entries in six places, so after `MAP_HUGE` comes an
// empty text, which also means that nothing follows.
std::string GameWorldService::nextUnlock(Text id) {
    static constexpr Text UNLOCK_ORDERS[][6] = {
        {"world1", "world2", "world3", "world4", "world5", "world7"},
        {Const::MAP_SMALL, Const::MAP_MEDIUM, Const::MAP_LARGE, Const::MAP_HUGE}};
    for (auto& way : UNLOCK_ORDERS) {
        auto found = std::ranges::find(way, id);
        if (!id.empty() && found != std::end(way) && found + 1 != std::end(way)) return std::string(found[1]);
    }
    return "";
}

// Tells whether the content behind an id is present. The prefixes are tested first, as their ids
// would otherwise be taken for game modes, abilities or gadgets by the tests below.
bool GameWorldService::isInGame(const std::string& id) {
    if (id.starts_with("difficulty-") || id.starts_with("regular-")) return true;
    if (id.starts_with("world")) return sceneExists(Data->worldScene(id));
    if (id.starts_with("pet")) return sceneExists("content/pets/" + id + "/" + upperCamel(id));
    // Without a dash, `first` is the whole id. With one, "prestige-countdown" gives "prestige", so
    // a variant counts as present when the scene of its game mode exists.
    std::string first = id.substr(0, id.find('-'));
    if (holds(Data->loadoutGameModes, first)) return sceneExists(GameMode::sceneOf(first));
    if (first != id) { // an ability of a gadget: "shield-battle2"
        // An ability has no scene of its own; it is present if at least one upgrade names it in
        // its limits.
        for (auto [upgradeId, record] : Data->upgrades)
            if (holds(record->limit, id)) return true;
        return false;
    }
    // What is left must be a known gadget, and one missing scene is enough to refuse it. A record
    // that lists no scenes passes.
    auto record = Data->find(Data->gadgets, id);
    return record &&
           std::ranges::all_of(record->scenes, [](auto& scene) { return sceneExists(scene.second); });
}

// ---- what everybody has from the start, and developers' shortcuts ----

void GameWorldService::grantContent() {
    // These Tarrows and the pets below are granted only if their content is present. The fixed
    // lists after them are granted without this test. Running the method again does no harm, as
    // known ids are skipped.
    for (auto id : {"tarrow3", "tarrow4"})
        if (isInGame(id)) unlockElement(id);
    for (auto id : {"pet3", "pet5", "pet11"})
        if (isInGame(id)) unlockPet(id);
    for (auto [tarrow, skin] : {std::pair("tarrow1", "skin1"),
                                {"tarrow2", "skin1"},
                                {"tarrow1", "skin4"},
                                {"tarrow2", "skin4"},
                                {"tarrow3", "skin0"},
                                {"tarrow4", "skin0"}})
        unlockSkin(tarrow, skin);
    for (auto id : {"kolv1", "tarrow1", "shield", "relichunt", "world1", "regular-small",
                    "difficulty-relaxed", "difficulty-hard", "difficulty-brutal", "prestige-countdown"})
        unlockElement(id);
    // A missing property gives an empty list, so the loops below then do nothing.
    auto added = [](Text kind) { // ids that a mod may add; a single one is a text, not a list
        const Value* ids = Data->gameProperties.find("everybody.", kind);
        return !ids ? Ids() : ids->isList() ? ids->as<Ids>() : Ids{ids->text()};
    };
    for (auto& id : added("elements")) unlockElement(id);
    for (auto& id : added("runmodifiers")) addTo(unlockedRunModifiers, id);
    for (auto& id : added("pets")) unlockPet(id);
    // Splits at the first dash: "tarrow1-skin3" unlocks "skin3" for "tarrow1".
    for (auto& id : added("skins")) unlockSkin(id.substr(0, id.find('-')), id.substr(id.find('-') + 1));
}

void GameWorldService::unlockEverything() {
    for (auto id : {"tarrow2",
                    "tarrow3",
                    "tarrow4",
                    "repellent-battle2",
                    "repellent-battle3",
                    "orchard-battle2",
                    "shield-battle2",
                    "shield-battle3",
                    "droneyard-battle2",
                    "droneyard-battle3",
                    "world1",
                    "world2",
                    "world3",
                    "world4",
                    "world5",
                    "world7",
                    "assignments",
                    "relichunt",
                    "prestige",
                    "prestige-countdown",
                    "prestige-provocation",
                    "prestige-endless",
                    "prestige-miner",
                    "prestige-pro",
                    "versus",
                    "regular-medium",
                    "regular-large",
                    "regular-huge",
                    "difficulty-yafi"})
        unlockElement(id);
    unlockedRunModifiers = Data->RUN_MODIFIERS;
    // `emplace` leaves an assignment alone if it already has progress, so badges earned in play
    // are not reduced to 1.
    for (auto [id, assignment] : Data->assignments) assignmentProgress.emplace(id, 1);
    // Goes through the setter and not straight to the map, as enabling a reward also hands out its
    // skins and pets. Badges are not checked.
    for (auto [id, reward] : Data->rewards) setAssignmentRewardStatus(id, Unlocks::ENABLED);
    for (auto [id, gadget] : Data->gadgets) unlockElement(id);
    // An assignment, not an addition: skins and, below, pets are replaced by fixed lists, whatever
    // was unlocked before.
    unlockedSkins = {{"tarrow1", {"skin1", "skin2", "skin3", "skin4", "skin5"}},
                     {"tarrow2", {"skin1", "skin2", "skin3", "skin4", "skin5"}},
                     {"tarrow3", {"skin1", "skin2", "skin3"}},
                     {"tarrow4", {"skin1", "skin2", "skin3", "skin4", "skin5"}}};
    unlockedPets.clear();
    for (int pet = 1; pet <= 13; ++pet) unlockedPets.push_back("pet" + std::to_string(pet));
}

// ---- what this run can unlock ----

void GameWorldService::addUnlockableElementIfOk(const std::string& id) {
    if (!isUnlocked(id)) addTo(unlockableElements, id);
}

// Collects what this run may offer, without unlocking it. It reads the Tarrows, the kolvs and the
// mode from the loadout, so `Level->loadout` must be set.
void GameWorldService::prepareUnlockables() {
    const Loadout& loadout = *Level->loadout;
    // Drawing rewards must not change the mine that a seed gives, so it has random numbers of its own.
    Random dice{uint64_t(Level->levelSeed) + Program::current->frames};
    auto offer = [this](const std::string& id) {
        if (isInGame(id)) addUnlockableElementIfOk(id);
    };
    auto offerOneOf = [&](Ids ids) { // an id that is listed twice is twice as likely
        // Unlocked or absent ids go before the draw, so a draw is never wasted on them. If none
        // remain, nothing is offered.
        std::erase_if(ids, [&](auto& id) { return isUnlocked(id) || !isInGame(id); });
        if (!ids.empty()) unlockableElements.push_back(dice.pick(ids));
    };
    // Both lists start afresh, so offers of an earlier run do not stay.
    unlockableElements.clear();
    // With all of these present and locked, "kolv2" and "kolv3" have two chances in five each and
    // "kolv4" has one. Once "kolv2" is unlocked, "kolv3" has two in three.
    offerOneOf({"kolv2", "kolv2", "kolv3", "kolv3", "kolv4"});
    offer("tarrow2");
    offerOneOf(traitOf(loadout.modeId, "unlocks").as<Ids>());
    offerOneOf({"repellent", "orchard", "droneyard"});

    std::string gadget = loadout.kolvs.empty() ? "" : loadout.kolvs[0]->primaryGadgetId;
    // "orchard" may already have been drawn above; `offer` adds it only once.
    if (gadget == "repellent") offer("orchard");
    if (gadget == "shield") offer("repellent");
    // Offers abilities in order: "shield-battle2" first, and "shield-battle3" only when that is
    // unlocked. When both are, nothing is added. Only the first kolv's gadget counts.
    offer(gadget + (isUnlocked(gadget + "-battle2") ? "-battle3" : "-battle2"));

    unlockablePets = {"pet1"};
    for (auto& tarrow : loadout.tarrows)
        for (auto [kind, pet] :
             {std::pair("tarrow1", "pet2"), {"tarrow2", "pet6"}, {"tarrow3", "pet10"}, {"tarrow4", "pet13"}})
            if (tarrow->tarrowId == kind) unlockablePets.emplace_back(pet);
    if (isHalloween) unlockablePets.emplace_back("pet4");
    // Done last, so that it covers the pets added for Tarrows and for the season too. The list can
    // end up empty.
    std::erase_if(unlockablePets, [this](auto& pet) { return holds(unlockedPets, pet); });
}

// ---- assignments and their rewards ----

int GameWorldService::getAssignmentProgress() const {
    int badges = 0;
    // Adds up badges, not assignments: two assignments with 2 and 1 badges give 3.
    for (auto& [assignment, earned] : assignmentProgress) badges += earned;
    return badges;
}

// Skins and pets that a reward has unlocked stay, also when the reward is switched off.
void GameWorldService::setAssignmentRewardStatus(const std::string& id, int status) {
    // Stored before the reward is looked up, so the status is kept even for an id that the data
    // does not know.
    assignmentRewardStatus[id] = status;
    auto reward = Data->find(Data->rewards, id);
    if (!reward || status != Unlocks::ENABLED) return;
    for (auto& gift : reward->more.get("unlocks").as<Ids>())
        if (gift.starts_with("tarrow"))
            unlockSkin(std::string(ownerOf(gift)), std::string(plainOf(gift)));
        else if (gift.starts_with("pet"))
            unlockPet(gift);
}

// `gadgets` gets what is unlocked and not chosen elsewhere; `availableGadgets` gets those of them
// that also fit the free places and the limits. `isMissingGadgets` tells that at least one gadget
// was left out because it is locked.
GameWorldService::AdditionalGadgets GameWorldService::getPossibleAdditionalGadgets(int openerIndex,
                                                                                   const std::string& teamId,
                                                                                   const Ids& limits) const {
    // The same place may be listed more than once, as each kolv of the team adds its own. So this
    // is a stock of places, not a set.
    Ids places;
    for (auto& kolv : Level->loadout->kolvs)
        if (auto record = kolv->teamId == teamId ? Data->find(Data->upgrades, kolv->kolvId) : nullptr)
            places.insert(places.end(), record->addslots.begin(), record->addslots.end());
    // Added only if no kolv brought it, so there is at least one such place at the start.
    addTo(places, std::string(SUIT));

    Ids shown; // gadgets that are already chosen for other places
    int index = 0;
    tree().each<GadgetPlace>("additional-gadget-choice", [&](auto& choice) {
        // The count goes up for every choice, also for the opener. The opener's own gadget is left
        // out of `shown`, so it can be chosen again and its place counts as free.
        if (index++ != openerIndex && !choice.gadgetId.empty()) shown.push_back(choice.gadgetId);
    });
    for (auto& id : shown)
        if (auto gadget = Data->find(Data->gadgets, id))
            for (auto& place : gadget->takeslots) dropOne(places, place);

    AdditionalGadgets possible;
    for (auto [id, gadget] : Data->gadgets) {
        if (gadget->type != "gadget" || holds(shown, id)) continue;
        // Asks `unlocks` and not this object's own list, since on a client the host's unlocks
        // count.
        if (!unlocks->isUnlocked(id)) {
            possible.isMissingGadgets = true;
            continue;
        }
        possible.gadgets.push_back(id);
        // Each place that the gadget takes must still be free. If another choice has used up the
        // only `SUIT` place, a gadget that needs it is still listed, but is not available.
        bool hasPlace =
            std::ranges::all_of(gadget->takeslots, [&](auto& place) { return holds(places, place); });
        if (hasPlace && (limits.empty() || !isUpgradeLimitedBy(*gadget, limits)))
            possible.availableGadgets.push_back(id);
    }
    return possible;
}

// ---- loadouts, from run to run ----

static std::string modeOf(const std::string& key) {
    // A key that contains `MODE_PRESTIGE` is cut down to it, so that variants of that mode match
    // the `modeId` of their loadout. Other keys stay as they are.
    return key.find(Const::MODE_PRESTIGE) == key.npos ? key : std::string(Const::MODE_PRESTIGE);
}

// Also keeps the Tarrows and colours of players who are not here today.
void GameWorldService::setLastLoadoutsByMode(const std::string& id, const std::shared_ptr<Loadout>& loadout) {
    // A reference into the given loadout, so absent players are added to the caller's object too.
    // This happens before the checks below, even if the loadout is then not saved.
    auto& players = loadout->tarrowTemplates;
    if (auto before = getLastLoadoutsByMode(id); before && before != loadout)
        for (auto& absent : before->tarrowTemplates)
            if (std::ranges::find(players, absent->playerId, &LoadoutTarrow::playerId) == players.end())
                players.push_back(absent);
    if (Network->isClient())
        clientLastLoadoutsByMode[id] = loadout;
    else if (id == "last" || loadout->modeId == modeOf(id))
        lastLoadoutsByMode[id] = loadout;
    else
        Logger->error(formatted("Prevented saving loadout with incorrect id - id: %s, loadout.modeId: %s",
                                modeOf(id), loadout->modeId));
}
// Clients read and write a map of their own, so playing as a guest leaves the loadouts of one's
// own runs alone.
std::shared_ptr<Loadout> GameWorldService::getLastLoadoutsByMode(const std::string& id) const {
    auto& known = Network->isClient() ? clientLastLoadoutsByMode : lastLoadoutsByMode;
    auto found = known.find(id);
    return found == known.end() ? nullptr : found->second;
}
// Stricter than the getter: a stored loadout whose mode does not fit its key counts as absent
// here, while `getLastLoadoutsByMode` still returns it. Clients and the key "last" skip the
// comparison.
bool GameWorldService::hasLastLoadoutsByMode(const std::string& id) const {
    auto loadout = getLastLoadoutsByMode(id);
    if (!loadout || Network->isClient() || id == "last" || loadout->modeId == modeOf(id))
        return bool(loadout);
    Logger->warn(
        formatted("Existing loadout for id %s does not match the modeId %s from the loadout it returned.",
                  modeOf(id), loadout->modeId));
    return false;
}

void GameWorldService::deserializeCustomSettings(const Dict& data) {
    // Keeps the client's own settings before the received ones replace them. Only the first call
    // may do so; a later one would store the host's settings as the player's own.
    if (Network->isClient() && ownCustomSettings.empty()) ownCustomSettings = serializeCustomSettings();
    Progress::deserializeCustomSettings(data);
}

// A new player first has to fly and dig out of a small cave; then this is true, and the hall opens. Tarrows
// that stand on the ground need no such lesson.
bool GameWorldService::getFiguredOutMovementInLoadout() {
    if (Network->multiplayerMode != OFFLINE_SINGLEPLAYER) return true;
    // Asking can change the answer for good: `|=` keeps an earlier true, even if the loadout later
    // has no Tarrow that stands.
    figuredOutMovementInLoadout |= std::ranges::any_of(Level->loadout->getLoadoutTarrows(), [](auto& tarrow) {
        return bool(traitOf(tarrow->tarrowId, "stands"));
    });
    return figuredOutMovementInLoadout;
}
