/*
 * Builds the choices for a run and moves them between files, packets and the lists of players.
 * File data comes in through deserialize(), which fills only the templates; loadTarrows() then
 * makes the run's Tarrows from copies of them, and updateTemplates() or saveTarrowsToTemplates()
 * brings the results back. Packets take another path: toBytes() and fromBytes() carry the run's
 * Tarrows, while the templates have a pair of methods of their own. Players are matched by
 * playerId when records are merged.
 */
#include "game/loadout/Loadout.h"
#include "engine/core/ByteForm.h"
#include "engine/core/TextForm.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "systems/Utils.h"
#include "systems/data/PropertyChange.h"
#include "systems/logger/Logger.h"
#include "systems/platform/Platform.h"

namespace {
// The id of a world, palette or mode is part of a path, so a text with "/" or ".." is replaced.
std::string idIn(const Dict& d, const char* key, const char* otherwise) {
    std::string id = d.get(key, otherwise);
    // Covers a missing id and an unsuitable one alike: a worldId of "../x" ends up as "world1", as
    // if the key were absent.
    return Utils::isPlainId(id) ? id : otherwise;
}

std::map<std::string, int, std::less<>> difficultiesIn(const Dict& table) {
    std::map<std::string, int, std::less<>> difficulties;
    for (auto& [teamId, difficulty] : table) difficulties[teamId.text()] = difficulty.as<int>();
    return difficulties;
}
Dict tableOf(const std::map<std::string, int, std::less<>>& difficulties) {
    Dict table;
    for (auto& [teamId, difficulty] : difficulties) table.set(teamId, difficulty);
    return table;
}

template <class Record> std::vector<std::shared_ptr<Record>> readAll(const List& dicts) {
    std::vector<std::shared_ptr<Record>> records;
    // Each entry yields a record, even an empty dictionary, because deserialize() fills missing
    // fields with defaults. There is no failure to report, unlike in unpackAll().
    for (auto& dict : dicts) records.emplace_back(std::make_shared<Record>())->deserialize(dict.dict());
    return records;
}
template <class Record> List packAll(const std::vector<std::shared_ptr<Record>>& records) {
    List all;
    // Each record becomes a byte string of its own inside the list, so unpackAll() can judge
    // records one by one.
    for (auto& record : records) all.push(record->toBytes());
    return all;
}
// Unpacks a list of records. False if one of them is damaged.
template <class Record> bool unpackAll(const Value& packed, std::vector<std::shared_ptr<Record>>& records) {
    // fromBytes() returns nullptr for a damaged record, and that nullptr is stored too. After a
    // result of false the list may therefore hold null entries, and callers must discard it.
    for (auto& bytes : packed.list()) records.push_back(Record::fromBytes(bytes.bytes()));
    return std::ranges::find(records, nullptr) == records.end();
}
} // namespace

// ---- default loadouts ----

std::shared_ptr<Loadout> Loadout::default_() {
    auto loadout = empty();
    loadout->modeId = Const::MODE_RELICHUNT;
    return loadout;
}
std::shared_ptr<Loadout> Loadout::empty() {
    auto loadout = std::make_shared<Loadout>();
    loadout->kolvs = {createDefaultKolv()};
    // The Tarrow goes into the templates, not into `tarrows`, so tarrow() returns nullptr until
    // loadTarrows() has run or a player was added.
    loadout->tarrowTemplates = {createDefaultTarrow()};
    return loadout;
}
std::shared_ptr<LoadoutKolv> Loadout::createDefaultKolv() {
    auto kolv = std::make_shared<LoadoutKolv>();
    // An empty dictionary makes every field fall back to its default in deserialize(): "team1",
    // "kolv1" and "shield". That keeps the defaults in one place.
    kolv->deserialize({});
    return kolv;
}
std::shared_ptr<LoadoutTarrow> Loadout::createDefaultTarrow() {
    auto tarrow = std::make_shared<LoadoutTarrow>();
    // Differs from a plain LoadoutTarrow, whose ids are empty: this one is "player1" with
    // "tarrow1", device -1 and active tutorials.
    tarrow->deserialize({});
    return tarrow;
}

// ---- Kolvs and Tarrows ----

void Loadout::addKolv(const std::shared_ptr<LoadoutKolv>& kolv) {
    // Compares pointers, not contents, so a second record with the same choices is still added.
    if (std::ranges::find(kolvs, kolv) == kolvs.end()) kolvs.push_back(kolv);
}

std::shared_ptr<LoadoutTarrow> Loadout::getLoadoutTarrowByDeviceId(int deviceId) const {
    // Maps -1 to 0 on both sides of the comparison: a template with device -1 matches a request
    // for 0, but one with device 1 matches only 1. The first match in the list wins, so the order
    // of the templates counts.
    auto single = [](int device) { return device == -1 ? 0 : device; };
    for (auto& known : tarrowTemplates)
        if (single(known->deviceId) == single(deviceId)) return known->duplicate();
    return createDefaultTarrow();
}
std::shared_ptr<LoadoutTarrow> Loadout::getLoadoutTarrowByPlayerId(std::string_view playerId) const {
    auto known = std::ranges::find(tarrowTemplates, playerId, &LoadoutTarrow::playerId);
    // For an unknown player the result is the default record, whose playerId is "player1" and not
    // the one asked for. The caller has to set the id.
    return known == tarrowTemplates.end() ? createDefaultTarrow() : (*known)->duplicate();
}

void Loadout::loadTarrows() {
    for (auto& known : tarrowTemplates) {
        // Adds to the present Tarrows without clearing them, so a second call would list each
        // player twice. The copy starts with peer id 0; only the record of this machine's user
        // gets 1, the host's id.
        auto& tarrow = tarrows.emplace_back(known->duplicate());
        if (tarrow->platformId == Platform->getUserId()) tarrow->peerId = 1;
    }
}
void Loadout::saveTarrowsToTemplates() {
    // Players who are not in the run are forgotten here. updateTemplates() keeps them.
    tarrowTemplates.clear();
    for (auto& tarrow : tarrows) tarrowTemplates.push_back(tarrow->duplicate());
}
void Loadout::updateTemplates() {
    std::vector<std::shared_ptr<LoadoutTarrow>> played;
    std::erase_if(tarrowTemplates, [&](auto& known) {
        // Searches from the back, so the latest record counts if a player is listed more than
        // once.
        auto last = std::find_if(tarrows.rbegin(), tarrows.rend(),
                                 [&](auto& tarrow) { return tarrow->playerId == known->playerId; });
        if (last == tarrows.rend()) return false;
        // Collected in a separate list, because the templates can't grow while erase_if() goes
        // through them. With templates A, B, C and players A and C in the run, the result is B, A,
        // C. A player without a template gets none here.
        played.push_back((*last)->duplicate());
        return true;
    });
    tarrowTemplates.insert(tarrowTemplates.end(), played.begin(), played.end());
}
void Loadout::saveStateToTemplate(const Tarrow& tarrow) {
    auto known = std::ranges::find(tarrowTemplates, tarrow.playerId, &LoadoutTarrow::playerId);
    // A player without a template is ignored; no new one is made.
    if (known == tarrowTemplates.end()) return;
    (*known)->position = tarrow.position();
    (*known)->temporaryBuffs = tarrow.temporaryBuffs;
}

// ---- copies ----

std::shared_ptr<Loadout> Loadout::duplicate() const {
    // Copies the pointers in the lists, not the records behind them. The settings of the mode, in
    // contrast, are copied explicitly in the next step.
    auto copy = std::make_shared<Loadout>(*this);
    copy->modeConfig = modeConfig.copy();
    copy->tarrowTemplates.clear();
    copy->globalAreaOverrides = {};
    return copy;
}
std::shared_ptr<Loadout> Loadout::asLoadout() const {
    auto copy = duplicate();
    copy->worldId.clear();
    copy->palette.clear();
    // These records also belong to the present loadout, so it loses positions, buffs and links to
    // the level as well. Whatever is still needed must be saved before, for example with
    // saveStateToTemplate().
    for (auto& tarrow : copy->tarrows) tarrow->resetState();
    return copy;
}
std::shared_ptr<Loadout> Loadout::asLoadoutWithTemplates() const {
    auto copy = asLoadout();
    // asLoadout() has dropped the templates, so they are put back. Both loadouts then point to the
    // same template records.
    copy->tarrowTemplates = tarrowTemplates;
    return copy;
}

// ---- files ----

Dict Loadout::serialize() const {
    List allKolvs, allTarrows;
    for (auto& kolv : kolvs) allKolvs.push(kolv->serialize());
    for (auto& tarrow : tarrows) allTarrows.push(tarrow->serialize());
    // Known players who are absent from the run are saved as well. For a player in both lists only
    // the record of the run is written, so a file doesn't get two versions of one player.
    for (auto& known : tarrowTemplates)
        if (std::ranges::find(tarrows, known->playerId, &LoadoutTarrow::playerId) == tarrows.end())
            allTarrows.push(known->serialize());
    return {{"kolvs", allKolvs},
            {"tarrows", allTarrows},
            {"modeId", modeId},
            {"modeConfig", modeConfig},
            {"worldId", worldId},
            {"palette", palette},
            {"difficultyByTeamId", toText(tableOf(difficultyByTeamId))}};
}

// Older files hold a single Kolv and a single Tarrow in the dictionary itself.
void Loadout::deserialize(const Dict& d) {
    modeConfig = d.get("modeConfig").dict();
    // Without "kolvs" the whole dictionary is read as a single Kolv, since the older form has
    // "kolvId" and its other fields at the top level.
    kolvs = readAll<LoadoutKolv>(d.has("kolvs") ? d.get("kolvs").list() : List{d});
    auto gadgets = modeConfig.get(Const::MODE_CONFIG_ADDITIONAL_GADGETS).as<std::vector<std::string>>();
    // Gadgets from the mode's settings go to the first Kolv only if it has none of its own, so a
    // newer choice is not overwritten.
    if (d.has("kolvs") && !kolvs.empty() && kolvs[0]->additionalGadgets.empty() && !gadgets.empty()) {
        Logger->warn("Found additional gadgets in mode config, adding to loadout kolv: " +
                     toText(Value(gadgets)));
        kolvs[0]->additionalGadgets = gadgets;
    }
    if (d.has("tarrows"))
        tarrowTemplates = readAll<LoadoutTarrow>(d.get("tarrows").list());
    else {
        // Only these two ids come from the file. The other fields keep the values of the struct,
        // not the defaults of LoadoutTarrow::deserialize(): playerId stays empty and deviceId is
        // 0.
        tarrowTemplates = {std::make_shared<LoadoutTarrow>()};
        tarrowTemplates[0]->tarrowId = d.get("tarrowId", "tarrow1");
        tarrowTemplates[0]->skinId = d.get("skinId", "skin0");
    }
    modeId = idIn(d, "modeId", "relichunt");
    worldId = idIn(d, "worldId", "world1");
    palette = idIn(d, "palette", "");
    // serialize() stores this table as text, so it is parsed first. If the key is missing, the map
    // keeps what it had.
    if (auto difficulties = d.find("difficultyByTeamId"))
        difficultyByTeamId = difficultiesIn(strToVar(difficulties->text()).dict());
}

// ---- peers ----

Bytes Loadout::toBytes() const {
    // Here the difficulties stay a table instead of text, and fromBytes() reads them as such. A
    // change to these keys must be made in both methods.
    return ::toBytes(Dict{{"tarrows", packAll(tarrows)},
                          {"kolvs", packAll(kolvs)},
                          {"modeId", modeId},
                          {"modeConfig", modeConfig},
                          {"worldId", worldId},
                          {"palette", palette},
                          {"difficultyByTeamId", tableOf(difficultyByTeamId)},
                          {"globalAreaOverrides", globalAreaOverrides}});
}

std::shared_ptr<Loadout> Loadout::fromBytes(const Bytes& buffer, bool setTarrows) {
    Value value = ::fromBytes(buffer);
    // Rejects numbers such as NaN before they reach the settings. The packed records are still
    // plain bytes at this point, so LoadoutTarrow::fromBytes() tests its own numbers.
    if (!value.isDict() || !isFinite(value)) return nullptr;
    Dict d = value.dict();
    auto loadout = std::make_shared<Loadout>();
    // With setTarrows false the players are neither read nor checked, and `tarrows` stays empty.
    if (setTarrows && !unpackAll(d.get("tarrows"), loadout->tarrows)) return nullptr;
    if (!unpackAll(d.get("kolvs"), loadout->kolvs)) return nullptr;
    loadout->modeId = idIn(d, "modeId", "relichunt");
    loadout->modeConfig = d.get("modeConfig").dict();
    loadout->worldId = idIn(d, "worldId", "world1");
    loadout->palette = idIn(d, "palette", "");
    loadout->difficultyByTeamId = difficultiesIn(d.get("difficultyByTeamId").dict());
    // The physics settings of this run, which each machine needs.
    loadout->globalAreaOverrides = d.get("globalAreaOverrides").dict();
    return loadout;
}

Bytes Loadout::loadoutTarrowsToBytes() const { return ::toBytes(packAll(tarrowTemplates)); }
void Loadout::loadoutTarrowsFromBytes(const Bytes& buffer) {
    std::vector<std::shared_ptr<LoadoutTarrow>> templates;
    // Cleared before the bytes are read, so damaged data leaves no templates at all rather than
    // old ones or a part of the new.
    tarrowTemplates.clear();
    if (unpackAll(::fromBytes(buffer), templates)) tarrowTemplates = templates;
}
