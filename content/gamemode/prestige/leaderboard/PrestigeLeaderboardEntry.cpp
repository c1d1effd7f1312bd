/*
 * Turns a finished run into a row for the prestige boards and turns rows of the boards back into
 * entries. `generateEntry` collects the details from the loadout, the game data and the run's
 * statistics; `getScores` and `getMetadata` then make the texts to send. `fromCloudLeaderboard`
 * undoes both, while `fromLegacyLeaderboard` reads an older form, a plain list of numbers. All
 * three forms of the details follow the one table `FIELDS`, so a change to it affects writing and
 * reading alike. What a row doesn't contain stays at the defaults of the struct.
 */
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboardEntry.h"
#include "engine/core/Text.h"
#include "engine/render/Texture.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/network/Base85.h"
#include "systems/network/BitPackedByteStream.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include <cmath>

namespace {
using Entry = PrestigeLeaderboardEntry;

// One packed number: the member it belongs to and its size in bits. With `inMinutes`, a member in
// seconds is stored as whole minutes, so 11 bits reach 2047 minutes, or about 34 hours.
struct Field {
    int64_t Entry::* value;
    int bits;
    bool inMinutes = false;
};
// The format of stored rows: neither order nor sizes may change.
constexpr Field FIELDS[] = {{&Entry::kolvId, 3},
                            {&Entry::tarrowId, 2},
                            {&Entry::gadgetId, 3},
                            {&Entry::worldId, 4},
                            {&Entry::time, 11, true},
                            {&Entry::basePerWave, 16},
                            {&Entry::multiplier, 16},
                            {&Entry::wave, 9},
                            {&Entry::won, 1},
                            {&Entry::cheatHash, 16},
                            {&Entry::versionHash, 16},
                            {&Entry::modeVariant, 4},
                            {&Entry::blocksMined, 16},
                            {&Entry::travelledDistance, 10},
                            {&Entry::monstersKilled, 20},
                            {&Entry::resourcesMined, 14},
                            {&Entry::totalTimeWavesWerePresent, 11, true},
                            {&Entry::timesSaved, 10},
                            {&Entry::totalDamageTaken, 20},
                            {&Entry::gadgetsReturned, 8},
                            {&Entry::gadgetsShredded, 8},
                            {&Entry::totalIron, 14},
                            {&Entry::totalWater, 14},
                            {&Entry::totalCobalt, 14},
                            {&Entry::timesStalled, 8},
                            {&Entry::totalStallTime, 11, true},
                            {&Entry::spawnEscalation, 8},
                            {&Entry::gameTimeWithoutDelay, 11, true},
                            {&Entry::platformId, 3}};
// Old leaderboards have the field with this index and the next field in a single number.
constexpr size_t GADGETS_RETURNED_FIELD = 19;

// The index in this list is the stored `platformId`, so the order must stay that of the enum
// `PlayerPlatform`. The 3 bits in `FIELDS` have room for 8 platforms.
constexpr std::string_view PLATFORMS[] = {Const::PLATFORM_ID_STEAM, Const::PLATFORM_ID_XBOX,
                                          Const::PLATFORM_ID_PSN, Const::PLATFORM_ID_SWITCH};

// The number at the end of an id: 2 for "kolv2".
int64_t numberBehind(std::string_view word, const std::string& id) {
    // The check of the beginning also keeps the pointer inside the text. Without digits behind the
    // word, the result is 0, the same as for an id of another kind.
    return id.starts_with(word) ? std::strtoll(id.c_str() + word.size(), nullptr, 10) : 0;
}
// Leaderboards send numbers as texts. A number that is too large becomes the largest possible one.
int64_t numberIn(const Value& value) {
    return value.isText() ? std::strtoll(value.text().c_str(), nullptr, 10) : value.whole();
}

// The account of another player of this run. Players at one screen share this machine's account. "" if nobody
// else plays.
std::string companion() {
    auto& tarrows = Level->loadout->tarrows;
    const std::string& own = CloudServices->getEntityId();
    if (tarrows.size() < 2) return "";
    // Several local players share one account, so the second player is entered with the player's
    // own id. This must come before the search, which skips that id.
    if (Tarrows->local.getCount() > 1) return own;
    for (auto other = tarrows.rbegin(); other != tarrows.rend(); ++other)
        if ((*other)->cloudId != own) return (*other)->cloudId;
    return "";
}
// Puts the first two parts of the version into one number: "v3.12" becomes 1024 * 3 + 12 = 3084. A
// third part is ignored, and a version without a dot gives 0. The 16 bits of the field hold first
// parts up to 63.
int64_t hashOfVersion() {
    auto parts = split(GameWorld->version, ".");
    if (parts.size() < 2) return 0;
    return 1024 * numberBehind("v", parts[0]) + std::strtoll(parts[1].c_str(), nullptr, 10);
}
} // namespace

// Reads the state of the current run, so it must be called while the level and its data still
// exist. Rank, entity id and display name stay empty, as only rows from a board have them.
Entry Entry::generateEntry(int64_t score, int64_t cheatHash) {
    const Loadout& loadout = *Level->loadout;
    auto of = [](std::string_view key) { return int64_t(Data->ofOr("team1", key, 0).real()); };
    // A statistic that was never counted is missing from the map and gives 0. One that is kept as
    // text goes through `numberIn`; others lose their fraction.
    auto stat = [](std::string_view name) {
        auto found = GameWorld->runStats.find("team1." + std::string(name));
        if (found == GameWorld->runStats.end()) return int64_t(0);
        return found->second.isText() ? numberIn(found->second) : int64_t(found->second.real());
    };
    Entry entry{.score = score, .runId = Data->ofOr("runid", -1).whole(), .with = companion()};
    // Only the first Kolv and the first Tarrow are described, even if two players took part.
    // Without them, the ids stay 0.
    if (!loadout.kolvs.empty()) {
        // The index in this list is what gets stored, so entries may only be added at the end, and
        // `icons` needs the same list. A gadget that isn't listed becomes 0, just like no gadget.
        constexpr std::string_view GADGETS[] = {"", "orchard", "repellent", "shield", "droneyard"};
        entry.kolvId = numberBehind("kolv", loadout.kolvs[0]->kolvId);
        auto gadget = std::ranges::find(GADGETS, loadout.kolvs[0]->primaryGadgetId);
        entry.gadgetId = gadget == std::end(GADGETS) ? 0 : gadget - GADGETS;
    }
    if (auto first = loadout.tarrow()) entry.tarrowId = numberBehind("tarrow", first->tarrowId);
    entry.worldId = numberBehind("world", loadout.worldId);
    entry.time = int64_t(GameWorld->runTime);
    entry.basePerWave = of(".prestige.baseperwave");
    entry.multiplier = of(".prestige.multiplier");
    entry.wave = of(".monsters.cycle");
    entry.won = GameWorld->won;
    entry.cheatHash = cheatHash;
    entry.versionHash = hashOfVersion();
    std::string variant = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    // These numbers are stored in the rows and must keep their meaning. Every variant other than
    // these two is 0.
    entry.modeVariant = variant == Const::MODE_PRESTIGE_COUNTDOWN ? 2
                        : variant == Const::MODE_PRESTIGE_MINER   ? 3
                                                                  : 0;
    entry.blocksMined = stat("tiles_destroyed");
    entry.travelledDistance = stat("travelled_distance");
    entry.monstersKilled = stat("monsters_killed");
    entry.resourcesMined = stat("resources_mined");
    entry.totalTimeWavesWerePresent = of(".monsters.wavepresenttime");
    entry.timesSaved = stat("saves");
    entry.totalDamageTaken = stat("damage_taken");
    entry.gadgetsReturned = stat("gadgets_returned");
    entry.gadgetsShredded = stat("gadgets_shredded");
    entry.totalIron = of(".inventory.totaliron");
    entry.totalWater = of(".inventory.totalwater");
    // The game data calls cobalt "sand", so this key is the right one for the cobalt field.
    entry.totalCobalt = of(".inventory.totalsand");
    entry.timesStalled = stat("waves_stalled");
    entry.totalStallTime = stat("wave_stall_time");
    entry.spawnEscalation = stat("spawn_escalation");
    entry.gameTimeWithoutDelay = of(".monsters.gametimewithoutdelay");
    // For an unknown platform the entry keeps the default, `STEAM`.
    entry.setPlatform(Platform->getPlatformId());
    return entry;
}

// ---- the packed text: of numbers that are too large, only the low bits are kept ----

std::string Entry::getMetadata() const {
    BitPackedByteStream record;
    // The numbers follow each other without names or separators, so only the order of `FIELDS`
    // tells them apart. A time of 3725 seconds is stored as 62 minutes and comes back as 3720. A
    // count of 70000 in a field of 16 bits comes back as 70000 - 65536 = 4464.
    for (auto& field : FIELDS) record.packBits(this->*field.value / (field.inMinutes ? 60 : 1), field.bits);
    return Base85::encode(record.data);
}

std::vector<std::string> Entry::getScores() const {
    std::vector<std::string> scores{std::to_string(score), std::to_string(runId)};
    // The hexadecimal id is sent as a decimal number: "00000000000000ff" becomes "255". It has to
    // be read as unsigned, since 16 digits can exceed the largest signed number.
    if (!with.empty()) scores.push_back(std::to_string(std::strtoull(with.c_str(), nullptr, 16)));
    return scores;
}

// The reverse of `getScores` and `getMetadata`, with the rank and the player's names added by the
// board.
Entry Entry::fromCloudLeaderboard(const Dict& row) {
    Entry entry{.score = numberIn(row.get("Score")),
                .runId = numberIn(row.get("RunID")),
                .rank = numberIn(row.get("rank")),
                .entityId = row.get("entity_id").text(),
                .displayName = row.get("display_name").text()};
    if (std::string with = row.get("With").text(); !with.empty())
        entry.with = CloudServicesService::entityOf(std::strtoull(with.c_str(), nullptr, 10));
    std::string metadata = row.get("metadata").text();
    // Without packed details the row is still valid: score, rank and names are set, and the
    // details of the run stay 0.
    if (metadata.empty()) return entry;
    auto record = BitPackedByteStream::fromBytes(Base85::decode(metadata));
    // Must take the same sizes in the same order as `getMetadata`, because one wrong size would
    // shift all the fields after it.
    for (auto& field : FIELDS)
        entry.*field.value = record.unpackBits(field.bits) * (field.inMinutes ? 60 : 1);
    return entry;
}

// These rows have neither a run id nor a second player. The entry is marked as `legacy` because
// its `entityId` is the user id of the platform, which `isSelf` has to compare differently.
Entry Entry::fromLegacyLeaderboard(const Dict& row) {
    int64_t user = row.get("steam_id").whole();
    Entry entry{.legacy = true,
                .score = row.get("score").whole(),
                .rank = row.get("global_rank").whole(),
                .entityId = std::to_string(user),
                .displayName = Platform->getFriendPersonaName(user)};
    List details = row.get("details").list();
    size_t next = 0;
    // `i` counts the fields and `next` the numbers of the row; they drift apart by one at the
    // number that holds two fields. The last field, the platform, is left out and stays `STEAM`. A
    // short list ends the loop early, and the other fields stay 0.
    for (size_t i = 0; i + 1 < std::size(FIELDS) && next < details.size(); ++i) {
        int64_t value = details[next].whole();
        // With the number 1203, this pass sets 12 returned gadgets, and the next pass reads 1203
        // again and sets 3 shredded ones.
        if (i == GADGETS_RETURNED_FIELD) {
            entry.gadgetsReturned = value / 100;
            continue; // stays at this number, which also contains the next field
        }
        entry.*FIELDS[i].value = i == GADGETS_RETURNED_FIELD + 1 ? value % 100 : value;
        ++next;
    }
    return entry;
}

// ---- the entry's player ----

bool Entry::isSelf() const {
    // An entry has the id of one of two account systems, depending on the board it came from, so
    // each kind is compared with its own.
    return entityId == (legacy ? Platform->getUserId() : CloudServices->getEntityId());
}
void Entry::setPlatform(std::string_view text) {
    auto found = std::ranges::find(PLATFORMS, text);
    if (found != std::end(PLATFORMS)) platformId = found - PLATFORMS;
}
std::string Entry::getPlatformIdString() const {
    // A packed row can hold platform numbers up to 7, more than the list has, so the range must be
    // checked before the access.
    return platformId >= 0 && size_t(platformId) < std::size(PLATFORMS) ? std::string(PLATFORMS[platformId])
                                                                        : "N/A";
}

std::array<std::string, 3> Entry::icons() const {
    // Must match the list in `generateEntry`, which determines the stored index.
    constexpr std::string_view GADGETS[] = {"", "orchard", "repellent", "shield", "droneyard"};
    auto path = [](const std::string& id) {
        std::string whole = "content/icons/loadout_" + id;
        return Texture::exists(whole) ? whole : "";
    };
    // The 3 bits of a packed gadget allow up to 7, but the list ends at 4. Numbers outside it are
    // treated like an empty gadget id.
    bool isKnown = gadgetId >= 0 && gadgetId < int64_t(std::size(GADGETS));
    return {path("kolv" + std::to_string(kolvId)), path("tarrow" + std::to_string(tarrowId)),
            path(std::string(isKnown ? GADGETS[gadgetId] : ""))};
}
