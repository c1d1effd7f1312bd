/*
 * Holds the choices for the next run on the host and copies them to the clients. A request arrives
 * as a remote call, is checked by `allows`, changes `Level->loadout` and ends in
 * `updateClientLoadout`, which sends the whole loadout and emits `changed`; on a client,
 * `setClientLoadout` takes it in and emits `changed` as well. A new mode or prestige variant first
 * stores the present choices with `keep`, then restores those stored for the new one through
 * `setLoadout`, which replaces what is no longer on offer. `begin` restores the choices of the
 * last run in the same way.
 */
#include "stages/loadout/LoadoutChoices.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "engine/net/Net.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"

namespace {
constexpr Limit shortId = longest(50);
// The range only bounds the number that arrives; `difficultySelected` still checks that this
// difficulty is known and unlocked.
constexpr int EASIEST_DIFFICULTY = -2, HARDEST_DIFFICULTY = 2, MOST_GADGET_PLACES = 20;
} // namespace

// Limits stand in the order of the operation's arguments: `kolvSelected` takes an id and a team,
// so `shortId` belongs to the first and `sendersTeam` to the second. They bound what arrives;
// whether the choice is on offer is left to the operation.
REGISTER(LoadoutChoices, c) {
    using L = LoadoutChoices;
    c.remote("gameModeSelected", &L::gameModeSelected, FromHost) // only the host chooses the mode
        .remote("prestigeModeVariantSelected", &L::prestigeModeVariantSelected, FromMember)
        .accepts(shortId)
        .remote("kolvSelected", &L::kolvSelected, FromMember)
        .accepts(shortId, sendersTeam)
        .remote("primaryGadgetSelected", &L::primaryGadgetSelected, FromMember)
        .accepts(shortId, sendersTeam)
        .remote("petSelected", &L::petSelected, FromMember)
        .accepts(shortId, sendersTeam)
        .remote("difficultySelected", &L::difficultySelected, FromMember)
        .accepts(between(EASIEST_DIFFICULTY, HARDEST_DIFFICULTY), sendersTeam)
        .remote("mapSizeSelected", &L::mapSizeSelected, FromMember)
        .accepts(shortId)
        .remote("assignmentSelected", &L::assignmentSelected, FromMember)
        .accepts(shortId)
        .remote("setChallengeMode", &L::setChallengeMode, FromMember)
        .remote("requestSelectAdditionalGadget", &L::requestSelectAdditionalGadget, FromMember)
        .accepts(shortId, between(0, MOST_GADGET_PLACES))
        .remote("rewardSelected", &L::rewardSelected, FromMember)
        .accepts(shortId)
        .remote("runModifierSelected", &L::runModifierSelected, FromMember)
        .accepts(shortId)
        .remote("setFriendlyMode", &L::setFriendlyMode, FromMember)
        .remote("setVersusWinCondition", &L::setVersusWinCondition, FromMember)
        .accepts(shortId)
        .remote("setTarrowTeam", &L::setTarrowTeam, FromMember)
        .accepts(sendersPlayer, shortId)
        .remote("setColor", &L::setColor, FromMember)
        .accepts(shortId, sendersTeam)
        .remote("setOpenClosedToggle", &L::setOpenClosedToggle, FromMember)
        .accepts(usualLimit, sendersTeam)
        .remote("versusModifierSelected", &L::versusModifierSelected, FromMember)
        .accepts(shortId, usualLimit, sendersTeam)
        .remote("requestOpenProModePopup", &L::requestOpenProModePopup, FromMember)
        .accepts(sendersPlayer)
        .remote("setServerCustomSettings", &L::setServerCustomSettings, FromMember)
        .accepts(longest(20))
        .remote("setSorter", &L::setSorter, FromHost)
        .remote("playUnlockRewardAnimation", &L::playUnlockRewardAnimation, FromHost)
        .remote("setClientLoadout", &L::setClientLoadout, FromHost)
        .remote("sound", &L::sound, FromHost);
}

namespace {
const std::string LAST_LOADOUT_KEY = "last"; // the loadout stored under this key is shown when the hall opens
// `lastMajorActionTime` starts at -1000, so even a choice at time 0 is 1000 ms after it and
// passes.
constexpr int64_t LEAST_MILLISECONDS_BETWEEN_MODES = 500;

// A copy with records of its own: `duplicate` shares them with the original.
std::shared_ptr<Loadout> ownCopy(const Loadout& from) {
    auto copy = from.duplicate();
    for (auto& kolv : copy->kolvs) kolv = kolv->duplicate();
    for (auto& tarrow : copy->tarrows) tarrow = tarrow->duplicate();
    // The list is the copy's own, but its records are still shared with the original. Replace a
    // template rather than change it, as `keep` does.
    copy->tarrowTemplates = from.tarrowTemplates;
    copy->worldId.clear(), copy->palette.clear();
    return copy;
}
std::shared_ptr<Loadout> lastOf(const std::string& key) {
    // Null if nothing is stored under the key, so callers must test the result.
    return GameWorld->hasLastLoadoutsByMode(key) ? GameWorld->getLastLoadoutsByMode(key) : nullptr;
}
// Each variant of prestige keeps a loadout of its own.
std::string keyOf(const Loadout& loadout) {
    // A prestige loadout with a variant is stored under the variant's id, one without under the
    // mode's id. Other modes ignore the variant, which may still be set because `chooseMode`
    // carries it along.
    std::string variant = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    return loadout.modeId == Const::MODE_PRESTIGE && !variant.empty() ? variant : loadout.modeId;
}
void chooseFrom(std::string& chosen, const Ids& offered) {
    // With nothing on offer the old choice stays, even if it isn't valid.
    if (!holds(offered, chosen) && !offered.empty()) chosen = offered[0];
}
// Chooses the first option of a setting that the mode needs, so that a run can start at once.
void beginWith(std::string_view mode, std::string_view setting, const Ids& offered) {
    Loadout& loadout = *Level->loadout;
    // A setting that already has a value is left alone, and so is one of another mode.
    if (loadout.modeId == mode && loadout.modeConfig.get(setting).text().empty() && !offered.empty())
        loadout.modeConfig.set(setting, offered[0]);
}
} // namespace

// ---- the options ----

Ids LoadoutChoices::offered(const Ids& known) {
    Ids all;
    for (auto& id : known) {
        auto record = Data->find(Data->gadgets, id);
        // One existing scene is enough; a record whose scenes are all absent is left out.
        bool stands = record && std::ranges::any_of(record->scenes,
                                                    [](auto& scene) { return sceneExists(scene.second); });
        if (stands) all.push_back(id);
    }
    return all;
}
Ids LoadoutChoices::offeredModes() {
    Ids all;
    // A single offline player gets no mode with more than one team. Locked modes are still in the
    // result, so callers check `isUnlocked` themselves.
    bool alone = Network->multiplayerMode == NetworkService::OFFLINE_SINGLEPLAYER;
    for (auto& id : Data->loadoutGameModes)
        if (Data->find(Data->gadgets, id) && sceneExists(GameMode::sceneOf(id)) &&
            !(alone && teamsIn(id) > 1))
            all.push_back(id);
    return all;
}
bool LoadoutChoices::isUnlocked(std::string_view id) {
    return GameWorld->unlocks->isUnlocked(std::string(id));
}

Ids LoadoutChoices::skinsOf(const std::string& tarrowId) {
    Ids unlocked = GameWorld->unlocks->getUnlockedSkins()[tarrowId], all;
    // The normal skin is on offer even if the unlocks don't list it.
    if (!holds(unlocked, "skin0")) unlocked.insert(unlocked.begin(), "skin0");
    // The id becomes part of a path, so it must be plain. A skin also counts only if its picture
    // in color0 exists: "skin0" needs "spriteframes-skin0-color0" in the Tarrow's folder.
    for (auto& skin : unlocked)
        if (Utils::isPlainId(skin) &&
            Texture::exists("content/tarrow/" + tarrowId + "/spriteframes-" + skin + "-color0"))
            all.push_back(skin);
    return all;
}

// ---- on the host ----

bool LoadoutChoices::allows(std::string_view what, bool isOffered) const {
    // Once the run begins, late requests are dropped without a report. Callers work out
    // `isOffered` before this check, so that test must not change anything.
    if (settled) return false;
    if (Network->isServer() && isOffered) return true;
    net().refuse(what, "it isn't offered");
    return false;
}

void LoadoutChoices::begin() {
    // A client gets its loadout from the host through `setClientLoadout`.
    if (Network->isClient()) return;
    // Whenever progress is asked for, the present choices are stored as the last ones, unless the
    // run has begun or no mode is chosen yet.
    SaveGame->progressAsked.connect(this, [this] {
        if (!settled && !Level->loadout->modeId.empty()) keep(LAST_LOADOUT_KEY);
    });
    auto last = lastOf(LAST_LOADOUT_KEY);
    // Works on a copy, so that later choices don't change the Kolv records of the stored loadout.
    Level->loadout = ownCopy(last ? *last : *Level->loadout);
    Level->loadout->tarrows.clear();
    std::string mode = Level->loadout->modeId;
    Ids modes = offeredModes();
    std::erase_if(modes, [](auto& id) { return !isUnlocked(id); });
    if (mode.empty() || modes.empty()) return; // a new player, who has chosen no mode yet
    // `setLoadout` reads one loadout while it writes `Level->loadout`, so it gets a separate copy.
    if (holds(modes, mode)) return setLoadout(*ownCopy(*Level->loadout));
    // The last mode can't be chosen now, such as versus by a single player: its choices are kept for later.
    keep(keyOf(*Level->loadout));
    chooseMode(modes[0]);
}

void LoadoutChoices::updateClientLoadout() {
    for (auto& client : Network->clients)
        if (client->connectionState == LOADOUT_STAGE_SYNC) tell(*client);
    changed(); // last: calls that listeners send must arrive after the loadout
}
void LoadoutChoices::tell(const Client& client) {
    // The unlocks and custom settings travel in the same call as the loadout, so the client has
    // all three before it emits `changed`.
    remote(this, &LoadoutChoices::setClientLoadout, Level->loadout->toBytes(),
           GameWorld->unlocks->serialize(), GameWorld->serializeCustomSettings())
        .to(client.peerId);
    if (!sorter.empty()) remote(this, &LoadoutChoices::setSorter, sorter).to(client.peerId);
}

// Stores the loadout, with the present players among its templates.
void LoadoutChoices::keep(const std::string& key) const {
    if (key.empty()) return;
    auto kept = ownCopy(*Level->loadout);
    auto& known = kept->tarrowTemplates;
    // Empties the copy's list of players while each of them moves to the templates, so a stored
    // loadout has templates but no present players.
    for (auto& player : std::exchange(kept->tarrows, {})) {
        // Keeps one template for each player: with A and B known and B and C present, the result
        // is A, the new B and C.
        std::erase_if(known, [&](auto& before) { return before->playerId == player->playerId; });
        // This resets the duplicate made by `ownCopy`; the record of the present player keeps its
        // state.
        player->resetState();
        known.push_back(player);
    }
    GameWorld->setLastLoadoutsByMode(key, kept);
}

void LoadoutChoices::frame(double) {
    // Checked in each frame, but only on the host.
    if (Network->isServer() && !sorter.empty() && !Tarrows->getTarrow(sorter))
        tellSorter(""); // the player who was changing the order of finds has left
}

// ---- on a client ----

// A client keeps its player records, which hold its Tarrows. Only team and colour come from the host.
void LoadoutChoices::setClientLoadout(Bytes buffer, Dict hostUnlocks, Dict hostOrders) {
    auto loadout = Loadout::fromBytes(buffer);
    // Refused before anything has changed, so a bad message leaves the client's loadout and
    // unlocks as they were.
    if (!loadout || loadout->kolvs.empty()) return net().refuse("a loadout", "malformed");
    GameWorld->unlocks->deserialize(hostUnlocks);
    GameWorld->deserializeCustomSettings(hostOrders);
    auto& own = *Level->loadout;
    for (auto& record : own.tarrows) {
        auto told = std::ranges::find(loadout->tarrows, record->playerId, &LoadoutTarrow::playerId);
        // A player the host's loadout doesn't list keeps the present team and colour.
        if (told == loadout->tarrows.end()) continue;
        record->teamId = (*told)->teamId;
        record->colorId = (*told)->colorId;
        // Without a Tarrow the record alone is updated.
        if (!record->tarrow) continue;
        record->tarrow->setTeam(record->teamId);
        if (record->tarrow->colorId != record->colorId)
            record->tarrow->setSkin(record->tarrow->skinId, record->colorId);
    }
    // Must come before `Level->loadout` is replaced: `own` refers to the old loadout, which may be
    // destroyed by that assignment.
    loadout->tarrows = own.tarrows;
    loadout->tarrowTemplates = own.tarrowTemplates;
    Level->loadout = loadout;
    // Teams are updated and `changed` is sent only now, when the new loadout is in place for those
    // who read it.
    Tarrows->updateTeams();
    changed();
}

// ---- sounds for all players ----

// The sound for choosing `id`. If it has none, as a new game mode, returns that of the first id in `kind`.
std::string LoadoutChoices::soundOf(const std::string& id, const Ids& kind) {
    std::string own = "loadout_" + id;
    // `at` throws if `kind` is empty, so callers must pass a list with at least one id.
    return mixer().has(own) ? own : "loadout_" + kind.at(0);
}
void LoadoutChoices::networkSound(std::string id, std::string teamId) {
    // The host hears it as well, through HERE_TOO.
    Network->rpcIfState(remote(this, &LoadoutChoices::sound, id, teamId), LOADOUT_STAGE_SYNC, HERE_TOO);
}
void LoadoutChoices::sound(std::string id, std::string teamId) {
    // The team is checked on each receiving machine: an empty `teamId` plays everywhere, another
    // only where a local player belongs to that team.
    if (teamId.empty() || holds(Utils::getLocalTeams(Network->peerId()), teamId)) Audio->sound(id);
}

// ---- mode ----

void LoadoutChoices::gameModeSelected(std::string id) {
    if (!allows("a mode", holds(offeredModes(), id) && isUnlocked(id))) return;
    int64_t now = Program::current->milliseconds();
    // A request too soon after the last accepted one is dropped without a report. It doesn't
    // restart the waiting time.
    if (now - lastMajorActionTime < LEAST_MILLISECONDS_BETWEEN_MODES) return;
    lastMajorActionTime = now;
    // Compares with the old mode, so this must come before `chooseMode`. Choosing the present mode
    // again is silent.
    if (Level->loadout->modeId != id) networkSound(soundOf(id, Data->loadoutGameModes));
    // Stores the old mode's choices under its own key before `chooseMode` overwrites them.
    keep(keyOf(*Level->loadout));
    chooseMode(id);
    updateClientLoadout();
}

// Restores the last loadout of the mode, but keeps the present variant of prestige.
void LoadoutChoices::chooseMode(const std::string& id) const {
    Loadout& loadout = *Level->loadout;
    Value variant = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT);
    // Set before `keyOf` is asked below, so that the key is that of the new mode.
    loadout.modeId = id;
    // This and the two erasures matter if nothing is stored for the new mode: the present loadout
    // then serves as its start, without extra gadgets, assignment or special rules from the old
    // mode. Callers must have called `keep` before.
    for (auto& kolv : loadout.kolvs) kolv->additionalGadgets.clear();
    loadout.modeConfig.erase(Const::MODE_CONFIG_ASSIGNMENT);
    loadout.modeConfig.erase(Const::MODE_CONFIG_WORLDMODIFIERS);
    // For prestige this looks for the variant's loadout first and then for one stored under the
    // mode itself. For other modes both keys are the same.
    auto last = lastOf(keyOf(loadout));
    if (!last) last = lastOf(id);
    auto next = ownCopy(last ? *last : loadout);
    // A mode without a stored loadout also starts without chosen difficulties.
    if (!last) next->difficultyByTeamId.clear();
    // The stored loadout may hold another variant, so the present one is put back over it.
    if (!variant.isNone()) next->modeConfig.set(Const::MODE_CONFIG_PRESTIGE_VARIANT, variant);
    setLoadout(*next);
}

// A stored Kolv or main gadget that no longer exists or is locked is replaced by the first one on offer.
void LoadoutChoices::setLoadout(const Loadout& stored) const {
    // `Level->loadout->modeId` must already be the wanted mode; the mode in `stored` isn't read.
    // Players and templates of the present loadout stay.
    Loadout& loadout = *Level->loadout;
    size_t teams = size_t(teamsIn(loadout.modeId));
    loadout.kolvs = stored.kolvs;
    if (loadout.kolvs.size() > 2)
        Logger->error("Setting loadout with kolv array that had " + std::to_string(loadout.kolvs.size()) +
                      " elements");
    while (loadout.kolvs.size() < teams) loadout.kolvs.push_back(Loadout::createDefaultKolv());
    // Fits the Kolvs to the mode: one stored Kolv in a mode with two teams gains a default one,
    // while two in a mode with one team lose the second.
    loadout.kolvs.resize(teams);
    // Operations find a Kolv by its team, so the second one must carry the second team's id.
    if (teams == 2) loadout.kolvs[1]->teamId = "team2";
    Ids kolvs = offered(Data->loadoutKolvs), gadgets = offered(Data->loadoutGadgets);
    // `offered` doesn't look at unlocks, so locked ids are removed here before `chooseFrom` may
    // take the first.
    for (Ids* each : {&kolvs, &gadgets}) std::erase_if(*each, [](auto& id) { return !isUnlocked(id); });
    for (auto& kolv : loadout.kolvs) {
        chooseFrom(kolv->kolvId, kolvs);
        chooseFrom(kolv->primaryGadgetId, gadgets);
    }
    loadout.modeConfig = stored.modeConfig;
    loadout.difficultyByTeamId = stored.difficultyByTeamId;
    // In a mode with a mine of its own, a win may not count for the size that was chosen for another mode.
    if (!hasChosenMine(loadout.modeId))
        loadout.modeConfig.erase(Const::MODE_CONFIG_MAP_ARCHETYPE);
    else if (!isOpenMap(loadout.modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE).text()))
        loadout.modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, Const::MAP_SMALL);
    if (traitOf(loadout.modeId, "runmodifiers")) {
        Ids modifiers = loadout.modeConfig.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>();
        // Chosen ids may carry the prefix, but the unlocked ones are looked up without it:
        // "worldmodifierabc" is searched as "abc". Those not found are dropped.
        std::erase_if(modifiers, [](auto& id) {
            constexpr std::string_view PREFIX = "worldmodifier";
            return !holds(GameWorld->unlockedRunModifiers,
                          id.starts_with(PREFIX) ? id.substr(PREFIX.size()) : id);
        });
        loadout.modeConfig.set(Const::MODE_CONFIG_WORLDMODIFIERS, modifiers);
    }
    Ids ways = Data->loadoutPrestigeModeVariants;
    std::erase_if(ways, [](auto& id) { return !isUnlocked(id); });
    beginWith(Const::MODE_PRESTIGE, Const::MODE_CONFIG_PRESTIGE_VARIANT, ways);
    beginWith(Const::MODE_VERSUS, Const::MODE_CONFIG_VERSUS_WINCONDITION,
              {std::string(Const::MODE_VERSUS_WINCONDITION_IRONDELIVERY)});
    // Comes after the variant and the special rules are settled, because `standsIdle` reads both.
    dropIdleChoices();
    if (loadout.modeId == Const::MODE_ASSIGNMENTS) restoreAssignment();
    dealTeams();
}

// What only fights is useless in runs without monsters: many gadgets, and special rules that bring only these.
bool LoadoutChoices::standsIdle(std::string_view id) {
    auto& config = Level->loadout->modeConfig;
    const std::string& mode = Level->loadout->modeId;
    // A run is peaceful in the miner variant of prestige, or below if a chosen special rule lists
    // "hostile" among the limits it erases.
    bool isPeaceful = mode == Const::MODE_PRESTIGE &&
                      config.get(Const::MODE_CONFIG_PRESTIGE_VARIANT) == Value(Const::MODE_PRESTIGE_MINER);
    if (traitOf(mode, "runmodifiers"))
        for (auto& chosen : config.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>())
            if (auto rule = Data->find(Data->worldModifiers, chosen))
                isPeaceful |= holds(rule->more.get("eraseupgradelimits").as<Ids>(), "hostile");
    // A gadget is judged by itself, a special rule by all the gadgets and upgrades it brings.
    Ids things{std::string(id)};
    if (auto rule = Data->find(Data->worldModifiers, id)) {
        things = rule->more.get("gadgets").as<Ids>();
        for (auto& upgrade : rule->more.get("upgrades").as<Ids>()) things.push_back(upgrade);
    }
    auto onlyFights = [](const std::string& thing) {
        auto record = Data->find(Data->gadgets, thing);
        // An id found in neither table doesn't count as fighting, so one unknown thing keeps a
        // whole rule on offer.
        if (!record) record = Data->find(Data->supplements, thing);
        return record && holds(record->limit, "hostile");
    };
    // `all_of` is true for an empty list, so without the test for emptiness a rule that brings
    // neither gadgets nor upgrades would be dropped.
    return isPeaceful && !things.empty() && std::ranges::all_of(things, onlyFights);
}
void LoadoutChoices::dropIdleChoices() {
    for (auto& kolv : Level->loadout->kolvs)
        if (standsIdle(kolv->primaryGadgetId)) kolv->primaryGadgetId = "orchard";
    auto& config = Level->loadout->modeConfig;
    Ids rules = config.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>();
    // `rules` is a copy, so each rule is judged while the config still holds the full list. The
    // config is written only if something was removed.
    if (std::erase_if(rules, standsIdle) > 0) config.set(Const::MODE_CONFIG_WORLDMODIFIERS, rules);
}

void LoadoutChoices::prestigeModeVariantSelected(std::string id) {
    Loadout& loadout = *Level->loadout;
    if (!allows("a way of prestige", loadout.modeId == Const::MODE_PRESTIGE &&
                                         holds(Data->loadoutPrestigeModeVariants, id) && isUnlocked(id)))
        return;
    static constexpr std::pair<std::string_view, std::string_view> SOUNDS[] = {
        {Const::MODE_PRESTIGE_COUNTDOWN, "loadout_modecountdown"},
        {Const::MODE_PRESTIGE_ENDLESS, "loadout_modebasic"},
        {Const::MODE_PRESTIGE_PROVOCATION, "loadout_modecobolt"},
        {Const::MODE_PRESTIGE_MINER, "loadout_modeminer"}};
    networkSound(std::string(Const::find(SOUNDS, std::string_view(id))));
    // Must come before the variant changes, since `keyOf` reads it: the choices belong to the
    // variant that is being left.
    keep(keyOf(loadout));
    if (auto last = lastOf(id)) setLoadout(*ownCopy(*last));
    // Set after `setLoadout`, which replaces the whole config. Without a stored loadout the
    // present choices simply go on under the new variant.
    loadout.modeConfig.set(Const::MODE_CONFIG_PRESTIGE_VARIANT, id);
    // Needed again although `setLoadout` does it: that call may not have happened, and the variant
    // was set only after it.
    dropIdleChoices();
    updateClientLoadout();
}

// ---- Kolv, main gadget and pet ----

template <class Change> void LoadoutChoices::changeKolvs(const std::string& teamId, Change change) const {
    // Does nothing if no Kolv belongs to the team.
    for (auto& kolv : Level->loadout->kolvs)
        if (kolv->teamId == teamId) change(*kolv);
}

void LoadoutChoices::kolvSelected(std::string id, std::string teamId) {
    if (!allows("a Kolv", holds(offered(Data->loadoutKolvs), id) && isUnlocked(id))) return;
    changeKolvs(teamId, [&](LoadoutKolv& kolv) {
        // `exchange` returns the old id, so the sound is sent only if the choice differs from it.
        if (std::exchange(kolv.kolvId, id) != id) networkSound(soundOf(id, Data->loadoutKolvs), teamId);
    });
    updateClientLoadout();
}
void LoadoutChoices::primaryGadgetSelected(std::string id, std::string teamId) {
    // In a peaceful run a gadget that only fights is refused, in line with `dropIdleChoices`.
    bool isOffered = holds(offered(Data->loadoutGadgets), id) && isUnlocked(id) && !standsIdle(id);
    if (!allows("a gadget", isOffered)) return;
    changeKolvs(teamId, [&](LoadoutKolv& kolv) {
        if (std::exchange(kolv.primaryGadgetId, id) != id)
            networkSound(soundOf(id, Data->loadoutGadgets), teamId);
    });
    updateClientLoadout();
}
void LoadoutChoices::petSelected(std::string id, std::string teamId) {
    // "pet0" needs no unlock, and below it sends no greeting.
    bool isKnown = id == "pet0" || holds(GameWorld->unlockedPets, id);
    if (!allows("a pet", isKnown)) return;
    changeKolvs(teamId, [&](LoadoutKolv& kolv) {
        if (std::exchange(kolv.petId, id) != id && id != "pet0") networkSound(id + "_greeting", teamId);
    });
    updateClientLoadout();
}

// ---- difficulty and size of the mine ----

void LoadoutChoices::difficultySelected(int difficulty, std::string teamId) {
    auto unlock = Const::find(Const::difficultyIdByInt, difficulty);
    // The team must have a Kolv, as the assignment below would otherwise add an entry for a team
    // that isn't in this run.
    bool isTeam =
        std::ranges::find(Level->loadout->kolvs, teamId, &LoadoutKolv::teamId) != Level->loadout->kolvs.end();
    if (!allows("a difficulty", isTeam && !unlock.empty() && isUnlocked(unlock))) return;
    networkSound("gui_select", teamId);
    Level->loadout->difficultyByTeamId[teamId] = difficulty;
    updateClientLoadout();
}
bool LoadoutChoices::isOpenMap(std::string_view id) {
    // An exhibition build has only the small map, whatever is unlocked. Elsewhere the size must be
    // both known and unlocked.
    if (GameWorld->buildType == Const::EXHIBITION) return id == Const::MAP_SMALL;
    return !Const::find(Const::mapSizesStringsById, id).empty() && isUnlocked(id);
}
void LoadoutChoices::mapSizeSelected(std::string id) {
    if (!allows("a map", isOpenMap(id))) return;
    // No team is given, so all players hear it: the size holds for the whole run, unlike the
    // difficulty, which each team has for itself.
    networkSound("gui_select");
    Level->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, id);
    updateClientLoadout();
}
