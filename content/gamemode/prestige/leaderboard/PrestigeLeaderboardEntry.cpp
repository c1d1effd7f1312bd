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

struct Field {
    int64_t Entry::* value;
    int bits;
    bool inMinutes = false;
};
// The format of stored rows: neither order nor sizes may change.
constexpr Field FIELDS[] = {{&Entry::kolv_id, 3},
                            {&Entry::tarrow_id, 2},
                            {&Entry::gadget_id, 3},
                            {&Entry::world_id, 4},
                            {&Entry::time, 11, true},
                            {&Entry::base_per_wave, 16},
                            {&Entry::multiplier, 16},
                            {&Entry::wave, 9},
                            {&Entry::won, 1},
                            {&Entry::cheat_hash, 16},
                            {&Entry::version_hash, 16},
                            {&Entry::mode_variant, 4},
                            {&Entry::blocks_mined, 16},
                            {&Entry::travelled_distance, 10},
                            {&Entry::monsters_killed, 20},
                            {&Entry::resources_mined, 14},
                            {&Entry::total_time_waves_were_present, 11, true},
                            {&Entry::times_saved, 10},
                            {&Entry::total_damage_taken, 20},
                            {&Entry::gadgets_returned, 8},
                            {&Entry::gadgets_shredded, 8},
                            {&Entry::total_iron, 14},
                            {&Entry::total_water, 14},
                            {&Entry::total_cobalt, 14},
                            {&Entry::times_stalled, 8},
                            {&Entry::total_stall_time, 11, true},
                            {&Entry::spawn_escalation, 8},
                            {&Entry::game_time_without_delay, 11, true},
                            {&Entry::platform_id, 3}};
// Older boards store this field and the next one as a single number.
constexpr size_t GADGETS_RETURNED_FIELD = 19;

constexpr std::string_view PLATFORMS[] = {Const::PLATFORM_ID_STEAM, Const::PLATFORM_ID_XBOX,
                                          Const::PLATFORM_ID_PSN, Const::PLATFORM_ID_SWITCH};

// The number at the end of an id: 2 for "kolv2".
int64_t numberBehind(std::string_view word, const std::string& id) {
    return id.starts_with(word) ? std::strtoll(id.c_str() + word.size(), nullptr, 10) : 0;
}
// Boards send numbers as texts. A number that is too large becomes the largest possible one.
int64_t numberIn(const Value& value) {
    return value.isText() ? std::strtoll(value.text().c_str(), nullptr, 10) : value.whole();
}

// The account of the second player. On a shared screen this is the first player's own.
std::string companion() {
    auto& tarrows = Level->loadout->tarrows;
    const std::string& own = CloudServices->get_entity_id();
    if (tarrows.size() < 2) return "";
    if (Tarrows->local.getCount() > 1) return own;
    for (auto other = tarrows.rbegin(); other != tarrows.rend(); ++other)
        if ((*other)->cloudId != own) return (*other)->cloudId;
    return "";
}
int64_t versionHash() {
    auto parts = split(GameWorld->version, ".");
    if (parts.size() < 2) return 0;
    return 1024 * numberBehind("v", parts[0]) + std::strtoll(parts[1].c_str(), nullptr, 10);
}
} // namespace

Entry Entry::generateEntry(int64_t score, int64_t cheatHash) {
    const Loadout& loadout = *Level->loadout;
    auto of = [](std::string_view key) { return int64_t(Data->ofOr("team1", key, 0).real()); };
    auto stat = [](std::string_view name) {
        auto found = GameWorld->runStats.find("team1." + std::string(name));
        if (found == GameWorld->runStats.end()) return int64_t(0);
        return found->second.isText() ? numberIn(found->second) : int64_t(found->second.real());
    };
    Entry entry{.score = score, .run_id = Data->ofOr("runid", -1).whole(), .with = companion()};
    if (!loadout.kolvs.empty()) {
        constexpr std::string_view GADGETS[] = {"", "orchard", "repellent", "shield", "droneyard"};
        entry.kolv_id = numberBehind("kolv", loadout.kolvs[0]->kolvId);
        auto gadget = std::ranges::find(GADGETS, loadout.kolvs[0]->primaryGadgetId);
        entry.gadget_id = gadget == std::end(GADGETS) ? 0 : gadget - GADGETS;
    }
    if (auto first = loadout.tarrow()) entry.tarrow_id = numberBehind("tarrow", first->tarrowId);
    entry.world_id = numberBehind("world", loadout.worldId);
    entry.time = int64_t(GameWorld->runTime);
    entry.base_per_wave = of(".prestige.baseperwave");
    entry.multiplier = of(".prestige.multiplier");
    entry.wave = of(".monsters.cycle");
    entry.won = GameWorld->won;
    entry.cheat_hash = cheatHash;
    entry.version_hash = versionHash();
    std::string variant = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    entry.mode_variant = variant == Const::MODE_PRESTIGE_COUNTDOWN ? 2
                         : variant == Const::MODE_PRESTIGE_MINER   ? 3
                                                                   : 0;
    entry.blocks_mined = stat("tiles_destroyed");
    entry.travelled_distance = stat("travelled_distance");
    entry.monsters_killed = stat("monsters_killed");
    entry.resources_mined = stat("resources_mined");
    entry.total_time_waves_were_present = of(".monsters.wavepresenttime");
    entry.times_saved = stat("saves");
    entry.total_damage_taken = stat("damage_taken");
    entry.gadgets_returned = stat("gadgets_returned");
    entry.gadgets_shredded = stat("gadgets_shredded");
    entry.total_iron = of(".inventory.totaliron");
    entry.total_water = of(".inventory.totalwater");
    entry.total_cobalt = of(".inventory.totalsand");
    entry.times_stalled = stat("waves_stalled");
    entry.total_stall_time = stat("wave_stall_time");
    entry.spawn_escalation = stat("spawn_escalation");
    entry.game_time_without_delay = of(".monsters.gametimewithoutdelay");
    entry.set_platform(Platform->get_platform_id());
    return entry;
}

// ---- the packed text: of numbers that are too large, only the low bits are kept ----

std::string Entry::get_metadata() const {
    BitPackedByteStream record;
    for (auto& field : FIELDS) record.pack_bits(this->*field.value / (field.inMinutes ? 60 : 1), field.bits);
    return Base85::encode(record.data);
}

std::vector<std::string> Entry::get_scores() const {
    std::vector<std::string> scores{std::to_string(score), std::to_string(run_id)};
    if (!with.empty()) scores.push_back(std::to_string(std::strtoull(with.c_str(), nullptr, 16)));
    return scores;
}

Entry Entry::from_cloud_leaderboard(const Dict& row) {
    Entry entry{.score = numberIn(row.get("Score")),
                .run_id = numberIn(row.get("RunID")),
                .rank = numberIn(row.get("rank")),
                .entity_id = row.get("entity_id").text(),
                .display_name = row.get("display_name").text()};
    if (std::string with = row.get("With").text(); !with.empty())
        entry.with = CloudServicesService::entityOf(std::strtoull(with.c_str(), nullptr, 10));
    std::string metadata = row.get("metadata").text();
    if (metadata.empty()) return entry;
    auto record = BitPackedByteStream::from_bytes(Base85::decode(metadata));
    for (auto& field : FIELDS)
        entry.*field.value = record.unpack_bits(field.bits) * (field.inMinutes ? 60 : 1);
    return entry;
}

Entry Entry::from_legacy_leaderboard(const Dict& row) {
    int64_t user = row.get("steam_id").whole();
    Entry entry{.legacy = true,
                .score = row.get("score").whole(),
                .rank = row.get("global_rank").whole(),
                .entity_id = std::to_string(user),
                .display_name = Platform->getFriendPersonaName(user)};
    List details = row.get("details").list();
    size_t next = 0;
    for (size_t i = 0; i + 1 < std::size(FIELDS) && next < details.size(); ++i) {
        int64_t value = details[next].whole();
        if (i == GADGETS_RETURNED_FIELD) {
            entry.gadgets_returned = value / 100;
            continue; // this number also contains the next field
        }
        entry.*FIELDS[i].value = i == GADGETS_RETURNED_FIELD + 1 ? value % 100 : value;
        ++next;
    }
    return entry;
}

// ---- the entry's player ----

bool Entry::is_self() const {
    return entity_id == (legacy ? Platform->get_user_id() : CloudServices->get_entity_id());
}
void Entry::set_platform(std::string_view text) {
    auto found = std::ranges::find(PLATFORMS, text);
    if (found != std::end(PLATFORMS)) platform_id = found - PLATFORMS;
}
std::string Entry::get_platform_id_string() const {
    return platform_id >= 0 && size_t(platform_id) < std::size(PLATFORMS)
               ? std::string(PLATFORMS[platform_id])
               : "N/A";
}

std::array<std::string, 3> Entry::icons() const {
    constexpr std::string_view GADGETS[] = {"", "orchard", "repellent", "shield", "droneyard"};
    auto path = [](const std::string& id) {
        std::string whole = "content/icons/loadout_" + id;
        return Texture::exists(whole) ? whole : "";
    };
    bool isKnown = gadget_id >= 0 && gadget_id < int64_t(std::size(GADGETS));
    return {path("kolv" + std::to_string(kolv_id)), path("tarrow" + std::to_string(tarrow_id)),
            path(std::string(isKnown ? GADGETS[gadget_id] : ""))};
}
