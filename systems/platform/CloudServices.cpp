/*
 * Plays the part of login and leaderboards with one JSON file in the player's folder. Each request
 * reads the file anew, so no copy in memory can get out of date. Work on the file is done at once,
 * while the answering signal is sent a frame later, which lets callers connect after the call.
 * Scores kept before login wait under "unsent" until the login submits them.
 */
#include "systems/platform/CloudServices.h"
#include "engine/io/Json.h"
#include "engine/math/Hash.h"

REGISTER(CloudServicesService, c) {}

namespace {
// The file contains {"boards": {name: [entry]}, "unsent": {name: {"scores", "metadata"}}}.
constexpr std::string_view FILE_NAME = "leaderboards.txt";
const Folder& folder() { return Program::current->settings.files.player; }
// Text without a leading number gives 0, and numbers too large are limited to the range of the
// type.
int64_t numberIn(const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); }
} // namespace

// `tell` is taken by value: it must live on in the coroutine after the caller has returned.
Task CloudServicesService::answer(std::function<void()> tell) {
    co_await nextFrame();
    tell();
}

// ---- login ----

void CloudServicesService::loginWithCustomId(Text customId, Text, Text displayName) {
    this->displayName = displayName;
    if (state != LoggedOut) return;
    // Set at once, so that a second call before the answer does nothing but change the display
    // name.
    state = LoggingIn;
    answer([this, entity = entityOf(scrambled(hashOf(customId)))] {
        // The state and the id come before submitKeptScores, which returns unless logged in and
        // stores entries under this id.
        state = LoggedIn;
        entityId = entity;
        submitKeptScores();
        loggedIn();
    });
}
std::string CloudServicesService::entityOf(uint64_t number) {
    // Sixteen digits and the closing zero. Small numbers are padded: 255 gives "00000000000000FF".
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llX", static_cast<unsigned long long>(number));
    return digits;
}

// ---- boards ----

Dict CloudServicesService::read() const {
    auto text = folder().readText(FILE_NAME);
    return text ? fromJson(*text).dict() : Dict();
}

// Equal scores keep their order in the file and still get different ranks. The rank is added to
// the returned entries, not to the file.
List CloudServicesService::entriesOf(Text board) const {
    List entries = read().get("boards").dict().get(board).list();
    std::stable_sort(entries.begin(), entries.end(), [](const Value& a, const Value& b) {
        return a.dict().get("Score") > b.dict().get("Score");
    });
    for (size_t i = 0; i < entries.size(); ++i) entries[i].dict().set("rank", i + 1);
    return entries;
}

void CloudServicesService::sendPage(Signal<Dict>& signal, Text name, int version, const List& entries,
                                    int64_t from, int64_t count) {
    List page;
    // A negative start shortens the page instead of moving it: from -2 with a count of 5, the
    // entries 0 to 2 are sent.
    for (int64_t i = std::max<int64_t>(from, 0); i < from + count && i < int64_t(entries.size()); ++i)
        page.push(entries[size_t(i)]);
    Dict result{{"name", name}, {"version", version}, {"entries", page}};
    answer([&signal, result] { signal(result); });
}

void CloudServicesService::getLeaderboard(Text name, int firstRank, int count, int version) {
    // Ranks start at 1, indices at 0.
    sendPage(leaderboardLoaded, name, version, entriesOf(name), firstRank - 1, count);
}
void CloudServicesService::getLeaderboardAround(Text name, int count, int version) {
    List entries = entriesOf(name);
    // Without an entry of this player, the page is taken around the first place.
    int64_t own = 0;
    for (size_t i = 0; i < entries.size(); ++i)
        if (entries[i].dict().get("entity_id") == entityId) own = int64_t(i);
    sendPage(leaderboardAroundEntityLoaded, name, version, entries, own - count / 2, count);
}

void CloudServicesService::getFriendLeaderboard(Text name, int version) {
    List entries = entriesOf(name);
    sendPage(friendLeaderboardLoaded, name, version, entries, 0, int64_t(entries.size()));
}

// Call it when logged in, as entityId is empty before. The list is filled up to three texts, so
// the run and the partner may be left out.
void CloudServicesService::submitScore(Text name, std::vector<std::string> scores, Text metadata) {
    scores.resize(3);
    Dict entry{{"Score", numberIn(scores[0])}, {"RunID", scores[1]},    {"With", scores[2]},
               {"metadata", metadata},         {"entity_id", entityId}, {"display_name", displayName}};
    Dict all = read(), boards = all.get("boards").dict();
    List others;
    // Leaves one entry for this player, the best: with 900 stored, a new 700 is dropped and 900
    // stays with its own run and metadata. On a tie the older one stays.
    for (auto& known : boards.get(name).list()) {
        if (known.dict().get("entity_id") != entityId)
            others.push(known);
        else if (known.dict().get("Score") >= entry.get("Score"))
            entry = known.dict();
    }
    others.push(entry);
    boards.set(name, others);
    all.set("boards", boards);
    if (Dict unsent = all.get("unsent").dict(); unsent.erase(name)) all.set("unsent", unsent);
    // The board's new entry and the removal from "unsent" go into the file together. A result from
    // writeText counts as a failure.
    bool kept = !folder().writeText(FILE_NAME, toJson(all));
    answer([this, kept, name = std::string(name)] {
        kept ? scoreSubmitted(Dict{{"name", name}}) : scoreSubmissionFailed();
    });
}

void CloudServicesService::keepScore(Text name, const std::vector<std::string>& scores, Text metadata) {
    Dict all = read(), unsent = all.get("unsent").dict();
    auto before = unsent.get(name).dict().get("scores").as<std::vector<std::string>>();
    // Compared as numbers, since as text "900" would beat "1000".
    if (!before.empty() && numberIn(before[0]) >= numberIn(scores.at(0))) return;
    unsent.set(name, Dict{{"scores", scores}, {"metadata", metadata}});
    all.set("unsent", unsent);
    folder().writeText(FILE_NAME, toJson(all));
}
// Nothing is removed here, as submitScore takes the board out of "unsent" itself.
void CloudServicesService::submitKeptScores() {
    if (!isInitialized()) return;
    for (auto& [name, kept] : read().get("unsent").dict())
        submitScore(name.text(), kept.dict().get("scores").as<std::vector<std::string>>(),
                    kept.dict().get("metadata").text());
}
