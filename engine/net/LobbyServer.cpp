#include "engine/net/LobbyServer.h"
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include "engine/io/Packing.h"
#include "engine/net/Enet.h"
#include "engine/scene/Program.h"
#include <algorithm>
#include <random>

namespace {
constexpr int64_t SECOND = 1'000'000, CUT_SILENT_AFTER = 10 * SECOND, MINUTE = 60 * SECOND;
constexpr size_t LARGEST_QUESTION_BYTES = 1024, LONGEST_NAME_LETTERS = 24, MOST_LOBBIES = 1000,
                 MOST_LISTED = 50;
// Limits for one address, which a household or several customers of a provider may share.
constexpr int LOBBIES_PER_ADDRESS = 16, GUESTS_PER_ADDRESS = 8; // GUESTS_PER_ADDRESS: in each lobby
// After this many wrong codes from an address, answers are delayed, so that a thousand guesses take 50
// minutes. The right code still works then, unless another guess from this address is waiting: then the player
// is told to try again.
constexpr int WRONG_CODES_AT_ONCE = 5;
constexpr int64_t TIME_BETWEEN_GUESSES = 3 * SECOND; // must be shorter than the game waits for an answer
// Bytes that a player hasn't read yet. Beyond these limits the connection is cut; no game needs as much.
constexpr size_t MOST_UNREAD_BYTES = 4 << 20, MOST_UNREAD_BYTES_IN_ALL = 128 << 20;

std::string newCode() { // uses the system's random source, so that nobody can predict a code
    std::random_device chance;
    return formatted("%06d", std::uniform_int_distribution(0, 999'999)(chance));
}
} // namespace

void LobbyServer::pass() {
    Arrival arrival;
    while (transport->next(arrival)) {
        int link = arrival.link;
        if (arrival.kind == Arrival::Kind::Opened)
            ways[link] = {.since = Program::current->microseconds(), .address = addressOf(*transport, link)};
        else if (arrival.kind == Arrival::Kind::Closed)
            end(link);
        else if (auto way = ways.find(link); way != ways.end()) {
            if (way->second.other != NO_LINK)
                transport->send(way->second.other, arrival.packet, arrival.reliable);
            else if (arrival.packet.size() > LARGEST_QUESTION_BYTES || std::exchange(way->second.asked, true))
                end(link);
            else
                ask(link, fromBytes(arrival.packet).dict());
        }
    }
    int64_t now = Program::current->microseconds();
    std::erase_if(delayed, [&](const Guess& guess) {
        auto way = ways.find(guess.link);
        if (way == ways.end()) return true;
        if (guess.due > now) return false;
        answer(guess.link, lobbyOf(way->second.address, guess.code));
        return true;
    });
    if (now - looked >= SECOND) {
        looked = now;
        cutSilent();
        cutDeaf();
    }
    transport->flush();
}

// Disconnects clients after ten seconds, unless they have opened a lobby or a host has accepted them.
void LobbyServer::cutSilent() {
    int64_t now = Program::current->microseconds();
    std::vector<int> silent;
    for (auto& [link, way] : ways)
        if (way.other == NO_LINK && !open_.contains(link) && now - way.since > CUT_SILENT_AFTER)
            silent.push_back(link);
    for (int link : silent) end(link);
    std::erase_if(guesses, [now](auto& entry) { return entry.second.until < now; });
}
void LobbyServer::cutDeaf() {
    std::vector<std::pair<size_t, int>> unread;
    size_t all = 0;
    for (auto& [link, way] : ways)
        if (size_t bytes = way.other == NO_LINK ? 0 : unreadBytes(*transport, link)) {
            unread.emplace_back(bytes, link);
            all += bytes;
        }
    std::ranges::sort(unread, std::greater());
    for (auto& [bytes, link] : unread) {
        if (bytes <= MOST_UNREAD_BYTES && all <= MOST_UNREAD_BYTES_IN_ALL) break;
        all -= bytes;
        end(link);
    }
}

void LobbyServer::end(int link) {
    auto way = ways.extract(link);
    if (!way) return;
    transport->cut(link);
    open_.erase(link);
    if (way.mapped().other != NO_LINK) end(way.mapped().other);
    std::vector<int> guests;
    for (auto& [other, waiting] : ways)
        if (waiting.host == link && waiting.other == NO_LINK) guests.push_back(other);
    for (int guest : guests) end(guest);
}
void LobbyServer::answer(int link, const Dict& told) { transport->send(link, toBytes(told), true); }

// ---- questions ----

void LobbyServer::ask(int link, const Dict& question) {
    if (question.has("open")) return openLobby(link, question);
    if (question.has("take")) return take(link, question.get("take").text());
    if (question.has("list"))
        answer(link, {{"lobbies", listed()}});
    else if (question.has("code"))
        guess(link, question.get("code").text());
    else if (question.has("xuid"))
        answer(link, {{"xuid", 0}});
    else if (question.has("join"))
        join(link, question.get("join").text());
    else
        end(link);
}

// The newest lobbies first, but each address gets one place before any gets a second: otherwise one address
// could fill the list.
List LobbyServer::listed() const {
    std::vector<std::pair<int, const Lobby*>> all; // rank: how many newer lobbies its address has
    std::map<std::string_view, int> ranks;
    std::vector<std::pair<const Lobby*, std::string_view>> newest;
    for (auto& [host, lobby] : open_)
        if (lobby.isPublic) newest.emplace_back(&lobby, ways.at(host).address);
    std::ranges::sort(newest, std::greater(), [](auto& each) { return each.first->number; });
    for (auto& [lobby, address] : newest) all.emplace_back(ranks[address]++, lobby);
    std::ranges::stable_sort(all, std::less(), [](auto& each) { return each.first; });
    if (all.size() > MOST_LISTED) all.resize(MOST_LISTED);
    std::map<std::string_view, int> namesakes;
    for (auto& [rank, lobby] : all) ++namesakes[lobby->name];
    List found;
    for (auto& [rank, lobby] : all) { // adds the code to equal names, to tell them apart
        constexpr size_t LETTERS_BEFORE_CODE = LONGEST_NAME_LETTERS - 7;
        std::string name = namesakes[lobby->name] == 1
                               ? lobby->name
                               : firstOf(lobby->name, LETTERS_BEFORE_CODE) + " " + lobby->code;
        found.push(Dict{{"id", lobby->id}, {"name", name}, {"version", lobby->version}});
    }
    return found;
}

void LobbyServer::join(int link, const std::string& lobby) {
    auto found = std::ranges::find_if(open_, [&](auto& entry) { return entry.second.id == lobby; });
    Way& way = ways[link];
    auto isNeighbour = [&](auto& entry) {
        return found != open_.end() && entry.second.host == found->first &&
               entry.second.address == way.address;
    };
    if (found == open_.end() || std::ranges::count_if(ways, isNeighbour) >= GUESTS_PER_ADDRESS)
        return answer(link, {{"error", true}});
    way.host = found->first;
    way.number = makeUuid();
    answer(found->first, {{"guest", way.number}});
}

void LobbyServer::openLobby(int link, const Dict& question) {
    auto isNeighbour = [&](auto& entry) { return ways.at(entry.first).address == ways.at(link).address; };
    if (open_.size() >= MOST_LOBBIES || std::ranges::count_if(open_, isNeighbour) >= LOBBIES_PER_ADDRESS)
        return answer(link, {{"error", true}});
    auto isTaken = [this](const std::string& code) {
        return std::ranges::any_of(open_, [&](auto& entry) { return entry.second.code == code; });
    };
    std::string code = newCode();
    while (isTaken(code)) code = newCode();
    auto text = [&](const char* key) { return firstOf(question.get(key).text(), LONGEST_NAME_LETTERS); };
    Lobby& lobby = open_[link] = {
        makeUuid(), code, text("open"), text("version"), bool(question.get("public")), ++opened};
    answer(link, {{"code", lobby.code}, {"id", lobby.id}});
}

void LobbyServer::guess(int link, const std::string& code) {
    const std::string& address = ways.at(link).address;
    Guesses& made = guesses[address];
    int64_t now = Program::current->microseconds();
    if (made.wrong < WRONG_CODES_AT_ONCE || made.until < now) return answer(link, lobbyOf(address, code));
    // One guess of an address waits at a time, so that a neighbour's turn comes soon.
    auto isNeighbour = [&](const Guess& guess) {
        auto way = ways.find(guess.link);
        return way != ways.end() && way->second.address == address;
    };
    if (std::ranges::any_of(delayed, isNeighbour)) return answer(link, {{"error", true}, {"wait", true}});
    delayed.emplace_back(link, code, now + TIME_BETWEEN_GUESSES);
    made.until = now + TIME_BETWEEN_GUESSES + MINUTE;
}
Dict LobbyServer::lobbyOf(const std::string& address, const std::string& code) {
    Guesses& made = guesses[address];
    int64_t now = Program::current->microseconds();
    auto found = std::ranges::find_if(open_, [&](auto& entry) { return entry.second.code == code; });
    if (found != open_.end()) return {{"id", found->second.id}};
    made.wrong = made.until > now ? made.wrong + 1 : 1;
    made.until = std::max(made.until, now + MINUTE);
    return {{"error", true}};
}

void LobbyServer::take(int link, const std::string& number) {
    auto guest = std::ranges::find_if(
        ways, [&](auto& entry) { return !number.empty() && entry.second.number == number; });
    if (guest == ways.end()) return end(link);
    Way &from = ways[link], &to = guest->second;
    from.other = guest->first, to.other = link;
    to.number.clear();
    for (int each : {link, guest->first}) answer(each, {{"go", true}});
}
