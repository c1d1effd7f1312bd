#include "engine/net/LobbyServer.h"
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include "engine/io/Packing.h"
#include "engine/net/Enet.h"
#include "engine/scene/Program.h"
#include <algorithm>
#include <random>

namespace {
constexpr int64_t SECOND = 1'000'000, PATIENCE = 10 * SECOND, MINUTE = 60 * SECOND;
constexpr int MOST_WRONG = 5;
constexpr size_t LARGEST_QUESTION = 1024, LONGEST_NAME = 24, MOST_LOBBIES = 1000, MOST_LISTED = 50;

std::string newCode() { // hard to foresee
    std::random_device chance;
    return formatted("%06d", std::uniform_int_distribution(0, 999'999)(chance));
}
} // namespace

void LobbyServer::pass() {
    Arrival arrival;
    while (transport->next(arrival)) {
        int link = arrival.link;
        if (arrival.kind == Arrival::Kind::Opened)
            ways[link] = {.since = Program::current->microseconds()};
        else if (arrival.kind == Arrival::Kind::Closed)
            end(link);
        else if (auto way = ways.find(link); way != ways.end()) {
            if (way->second.other != NO_LINK)
                transport->send(way->second.other, arrival.packet, arrival.reliable);
            else if (arrival.packet.size() > LARGEST_QUESTION || std::exchange(way->second.asked, true))
                end(link);
            else
                ask(link, fromBytes(arrival.packet).dict());
        }
    }
    cutSilent();
    transport->flush();
}

// Who asks nothing, and guests whose host doesn't take them.
void LobbyServer::cutSilent() {
    int64_t now = Program::current->microseconds();
    if (now - looked < SECOND) return;
    looked = now;
    std::vector<int> silent;
    for (auto& [link, way] : ways)
        if (way.other == NO_LINK && !open_.contains(link) && now - way.since > PATIENCE)
            silent.push_back(link);
    for (int link : silent) end(link);
    std::erase_if(guesses, [now](auto& entry) { return entry.second.until < now; });
}

void LobbyServer::end(int link) {
    auto way = ways.extract(link);
    if (!way) return;
    transport->cut(link);
    open_.erase(link);
    if (way.mapped().other != NO_LINK) end(way.mapped().other);
    std::vector<int> guests;
    for (auto& [other, waiting] : ways)
        if (waiting.host == link) guests.push_back(other);
    for (int guest : guests) end(guest);
}
void LobbyServer::answer(int link, const Dict& told) { transport->send(link, toBytes(told), true); }

// ---- questions ----

void LobbyServer::ask(int link, const Dict& question) {
    if (question.has("open")) return openLobby(link, question);
    if (question.has("take")) return take(link, question.get("take").text());
    if (question.has("list")) {
        List found;
        for (auto& [host, lobby] : open_)
            if (lobby.isPublic && found.size() < MOST_LISTED)
                found.push(Dict{{"id", lobby.id}, {"name", lobby.name}, {"version", lobby.version}});
        answer(link, {{"lobbies", found}});
    } else if (question.has("code"))
        answer(link, lobbyOf(link, question.get("code").text()));
    else if (question.has("xuid"))
        answer(link, {{"xuid", 0}});
    else if (question.has("join")) {
        auto found = std::ranges::find_if(
            open_, [&](auto& entry) { return entry.second.id == question.get("join").text(); });
        if (found == open_.end()) return answer(link, {{"error", true}});
        Way& way = ways[link];
        way.host = found->first;
        way.number = makeUuid();
        answer(found->first, {{"guest", way.number}});
    } else
        end(link);
}

void LobbyServer::openLobby(int link, const Dict& question) {
    if (open_.size() >= MOST_LOBBIES) return answer(link, {{"error", true}});
    auto isTaken = [this](const std::string& code) {
        return std::ranges::any_of(open_, [&](auto& entry) { return entry.second.code == code; });
    };
    std::string code = newCode();
    while (isTaken(code)) code = newCode();
    auto text = [&](const char* key) { return firstOf(question.get(key).text(), LONGEST_NAME); };
    Lobby& lobby =
        open_[link] = {makeUuid(), code, text("open"), text("version"), bool(question.get("public"))};
    answer(link, {{"code", lobby.code}, {"id", lobby.id}});
}

// Whoever guesses has to wait, so that a thousand guesses take hours.
Dict LobbyServer::lobbyOf(int link, const std::string& code) {
    Guesses& made = guesses[addressOf(*transport, link)];
    int64_t now = Program::current->microseconds();
    if (made.wrong >= MOST_WRONG && made.until > now) return {{"error", true}};
    auto found = std::ranges::find_if(open_, [&](auto& entry) { return entry.second.code == code; });
    if (found != open_.end()) return {{"id", found->second.id}};
    made = {made.until > now ? made.wrong + 1 : 1, now + MINUTE};
    return {{"error", true}};
}

void LobbyServer::take(int link, const std::string& number) {
    auto guest = std::ranges::find_if(
        ways, [&](auto& entry) { return !number.empty() && entry.second.number == number; });
    if (guest == ways.end()) return end(link);
    Way &from = ways[link], &to = guest->second;
    from.other = guest->first, to.other = link;
    to.host = NO_LINK, to.number.clear();
    for (int each : {link, guest->first}) answer(each, {{"go", true}});
}
