/*
 * Plays the part of a store for several programs on one machine, with a shared folder in place of
 * a server. Players, lobbies, invitations, shared mods and old leaderboards are files there, and
 * programs learn of each other by reading them. After `start`, `dispatch` must be called each
 * frame: it sends waiting answers, renews the player's own file and looks for an invitation.
 * Others see `lobby` only through `tell`, so a change of it is followed by that call.
 */
#include "systems/platform/TrialStore.h"
#include "engine/io/Json.h"
#include "engine/net/Datagrams.h"
#include "engine/scene/Program.h"
#include "systems/modding/Mods.h"
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <random>

namespace {
// A player counts as online while the last report is less than 10 seconds old: reported at 100,
// online at 109, offline at 110. With a report every 2 seconds, a late one does no harm.
constexpr int64_t REPORT_EVERY_SECONDS = 2, OFFLINE_AFTER_SECONDS = 10;
constexpr int LOBBY_CLOSED = 2, LOBBY_FULL = 4;  // response codes of lobbies
constexpr int ITEM_FAILED = 2, ITEM_DENIED = 15; // result codes of the workshop
} // namespace

std::unique_ptr<TrialStore> TrialStore::ofCommandLine() {
    auto& words = Program::current->settings.arguments;
    auto at = std::ranges::find(words, "--store");
    // Covers two cases: without `--store` the distance is 0, and with a single word after it 2.
    // Both `at[1]` and `at[2]` must exist.
    if (words.end() - at < 3) return nullptr;
    return std::make_unique<TrialStore>(at[1], at[2]);
}
// Writes 0 as the time, so others see the player leave at once instead of after 10 seconds.
TrialStore::~TrialStore() { tell(false); }

// ---- files ----

Dict TrialStore::read(const std::string& file) const {
    return fromJson(folder.readText(file).value_or("")).dict();
}
bool TrialStore::write(const std::string& file, const Dict& data) const {
    // `writeText` returns a fault, so the result is turned round: true means written.
    return !folder.writeText(file, toJson(data));
}

// ---- players ----

int64_t TrialStore::numberOf(const std::string& name) {
    int64_t number = 1;
    // Each program gets the same number from a name, so no list of numbers is needed. For "ab": 1
    // * 131 + 97 = 228, then 228 * 131 + 98 = 29966. The remainder keeps the product far below the
    // limit of 64 bits.
    for (char letter : name) number = (number * 131 + uint8_t(letter)) % 1'000'000'007;
    return number;
}
void TrialStore::tell(bool isOnline) {
    told = std::time(nullptr);
    write(name + ".user", {{"seen", isOnline ? told : 0}, {"lobby", lobby}});
}
std::string TrialStore::start() {
    // The name becomes the start of a file name, so it must not contain a path or an ending.
    bool isName = !name.empty() && name.find_first_of("/.") == name.npos;
    if (!isName || folder.makeFolder("")) return "the trial store has no such folder or name";
    tell(true);
    fetchItems();
    return "";
}
StoreClient::User TrialStore::userNamed(const std::string& who) const {
    Dict told = read(who + ".user");
    bool isOnline = std::time(nullptr) - told.get("seen").whole() < OFFLINE_AFTER_SECONDS;
    // Someone offline is given lobby 0, so a program that ended without `tell(false)` soon takes
    // up no place in `joinLobby`.
    return {numberOf(who), who, isOnline, isOnline, isOnline ? told.get("lobby").whole() : 0};
}
std::vector<StoreClient::User> TrialStore::friends() const {
    std::vector<User> all;
    for (auto& file : folder.list())
        if (file.ends_with(".user") && file != name + ".user")
            all.push_back(userNamed(file.substr(0, file.size() - 5)));
    return all;
}
void TrialStore::dispatch() {
    // The list is emptied before the calls, so an answer that asks for something new adds to the
    // next frame's list, not to the one being walked.
    for (auto& answer : std::exchange(answers, {})) answer();
    if (std::time(nullptr) - told < REPORT_EVERY_SECONDS) return;
    tell(true);
    std::string invitation = name + ".invitation";
    if (!folder.exists(invitation)) return;
    int64_t to = read(invitation).get("lobby").whole();
    // Removed before the signal, so that an invitation is followed only once.
    folder.remove(invitation);
    joinRequested(to);
}

// ---- lobbies ----

int64_t TrialStore::createLobby(int mostMembers) {
    std::random_device chance;
    // Can't be 0, which means failure: the remainder is 0 to 999,999,999, and 1 is added.
    int64_t next = 1 + chance() % 1'000'000'000;
    if (!write(fileOf(next), {{"host", name}, {"most", mostMembers}, {"port", Datagrams().port()}})) return 0;
    lobby = next;
    tell(true);
    return lobby;
}
void TrialStore::setLobbyData(int64_t which, const Dict& data) {
    // Read back first, so that host, size and port survive; only `data` is replaced.
    Dict all = read(fileOf(which));
    all.set("data", data);
    write(fileOf(which), all);
}
Dict TrialStore::lobbyData(int64_t which) const { return read(fileOf(which)).get("data").dict(); }
int64_t TrialStore::lobbyHost(int64_t which) const {
    std::string host = read(fileOf(which)).get("host").text();
    return host.empty() ? 0 : numberOf(host);
}
int TrialStore::joinLobby(int64_t which) {
    Dict wanted = read(fileOf(which));
    if (!wanted.has("host")) return LOBBY_CLOSED;
    auto all = friends();
    // `friends` leaves out the player: in a lobby for 4, three others still leave a place, four
    // don't.
    if (std::ranges::count(all, which, &User::lobby) >= wanted.get("most").whole()) return LOBBY_FULL;
    lobby = which;
    tell(true);
    return LOBBY_JOINED;
}
void TrialStore::leaveLobby(int64_t which) {
    // Only the host removes the file. From then on `joinLobby` finds no host and answers
    // LOBBY_CLOSED.
    if (lobbyHost(which) == numberOf(name)) folder.remove(fileOf(which));
    lobby = 0;
    tell(true);
}
void TrialStore::invite(const std::string& friendName, int64_t which) {
    write(friendName + ".invitation", {{"lobby", which}});
}
TransportPtr TrialStore::hostLobby(int64_t which) {
    return enetHost(int(read(fileOf(which)).get("port").whole()));
}
TransportPtr TrialStore::enterLobby(int64_t which) {
    // The port is the one `hostLobby` reads from the same file, and the host runs on this machine.
    return enetClient("127.0.0.1", int(read(fileOf(which)).get("port").whole()));
}

// ---- old leaderboards: NAME.board holds {"rows": [{"user", "score", "details"}]}, the best first ----

int64_t TrialStore::findBoard(const std::string& board) const {
    // The ending is part of the number, as `boardRows` compares it with the numbers of whole file
    // names.
    return folder.exists(board + ".board") ? numberOf(board + ".board") : 0;
}
List TrialStore::boardRows(int64_t board, Rows kind, int first, int last) const {
    List all, wanted;
    int own = 0;
    for (auto& file : folder.list())
        if (numberOf(file) == board) all = read(file).get("rows").list();
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i].dict().get("user") == name) own = int(i) + 1;
    for (int rank = 1; rank <= int(all.size()); ++rank) {
        // For AROUND_USER the place is relative to the user: with own rank 5, places -2 to 2 are
        // ranks 3 to 7.
        int place = kind == AROUND_USER ? rank - own : rank;
        if (place < first || place > last) continue;
        Dict row = all[size_t(rank - 1)].dict();
        wanted.push(Dict{{"steam_id", numberOf(row.get("user").text())},
                         {"global_rank", rank},
                         {"score", row.get("score")},
                         {"details", row.get("details")}});
    }
    return wanted;
}

// ---- the workshop: a shared mod reaches the other players at their next start ----

void TrialStore::createItem() {
    std::random_device chance;
    int64_t id = 1 + chance() % 1'000'000'000;
    bool isKept = write(std::to_string(id) + ".item", {{"owner", name}});
    // The answer waits for the next `dispatch`, so the signal comes after this call has returned.
    answers.emplace_back([this, id, isKept] { itemCreated(isKept ? ITEM_DONE : ITEM_FAILED, id, false); });
}
void TrialStore::updateItem(const Item& item) {
    std::string id = std::to_string(item.id);
    Dict known = read(id + ".item");
    std::error_code fault;
    auto take = [&](const std::string& from, const char* ending) {
        constexpr auto REPLACE = std::filesystem::copy_options::overwrite_existing;
        // After a fault the later copies are skipped, so the first fault isn't overwritten.
        if (!fault) std::filesystem::copy_file(from, folder.fullPath(id + ending), REPLACE, fault);
    };
    // An unknown item has no owner and is refused as well.
    int result = known.get("owner") == name ? ITEM_DONE : ITEM_DENIED;
    if (result == ITEM_DONE) {
        if (!item.title.empty()) known.set("title", item.title);
        if (!item.preview.empty()) take(item.preview, ".preview");
        take(item.content, ".zip");
        // The item's record is written last, so a new title is kept only if the copies have
        // succeeded.
        if (fault || !write(id + ".item", known)) result = ITEM_FAILED;
    }
    answers.emplace_back([this, result] { itemUpdated(result, false); });
}
void TrialStore::fetchItems() const {
    const Folder& player = Program::current->settings.files.player;
    player.makeFolder(Mods::FOLDER);
    for (auto& file : folder.list()) {
        // The owner of `7.zip` is named in `7.item`; the player's own mods aren't fetched.
        if (!file.ends_with(".zip") || read(file.substr(0, file.size() - 4) + ".item").get("owner") == name)
            continue;
        if (auto bytes = folder.readBytes(file))
            player.writeBytes(std::string(Mods::FOLDER) + "/" + file, *bytes);
    }
}
