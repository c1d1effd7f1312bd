#include "systems/network/Discovery.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/net/Addresses.h"
#include "game/GameWorld.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/platform/Platform.h"
#include <algorithm>

REGISTER(DiscoveryService, c) {}

namespace {
const Bytes REQUEST{0, 0};
constexpr size_t LONGEST_TEXT_LETTERS = 24;
constexpr size_t MOST_SERVERS = 50; // no real network has more hosts: the rest are forged answers
constexpr double SECONDS_BETWEEN_WARNINGS = 1;
constexpr int MOST_INVALID_PACKETS_PER_FRAME = 100;

// Cleans a name sent by a stranger: one line, without invisible characters or changes of writing direction.
std::string plain(const std::string& text) {
    auto letters = characters(text.substr(0, 1024));
    std::erase_if(letters, [](char32_t c) {
        return c < 0x20 || (c >= 0x7f && c < 0xa0) || (c >= 0x200b && c < 0x2010) ||
               (c >= 0x2028 && c < 0x2030) || (c >= 0x2060 && c < 0x2070) || c == 0xfeff;
    });
    return firstOf(trimmed(textOf(letters)), LONGEST_TEXT_LETTERS);
}
} // namespace

void DiscoveryService::onBuilt() {
    Platform->lobbySearchComplete.connect(this, [this] { searchEnded(WAITING); });
    Platform->lobbySearchError.connect(this, [this] { searchEnded(ERROR); });
    Platform->lobbyFound.connect(this, &DiscoveryService::tellLobby);
    setFraming(false);
}

void DiscoveryService::startDiscovering() {
    allowLocalSearch = !BuildCustomization->hasFeature("disable_lan_multiplayer");
    discoveryServer.reset();
    discoveredServers.clear();
    if (allowLocalSearch) discoveryClient = std::make_unique<Datagrams>();
    if (lobbySearchState == ERROR) lobbySearchState = WAITING;
    discoveryState = SEARCHING;
    setFraming(true);
}
void DiscoveryService::stopDiscovering() {
    if (discoveryState != SEARCHING) return;
    discoveryClient.reset();
    discoveryState = NONE;
    setFraming(false);
}

// If another game uses the port, this host isn't found by searching; players can still type its address.
void DiscoveryService::startDiscoveryServer() {
    allowLocalSearch = !BuildCustomization->hasFeature("disable_lan_multiplayer");
    if (!allowLocalSearch) return;
    discoveryClient.reset();
    discoveryServer = std::make_unique<Datagrams>(discoveryPort);
    discoveryState = BROADCASTING;
    setFraming(true);
}
void DiscoveryService::stopDiscoveryServer() {
    discoveryServer.reset();
    discoveryClient.reset();
    discoveryState = NONE;
    setFraming(false);
}

void DiscoveryService::frame(double dt) {
    dt /= Program::current->timeScale;
    quiet -= dt;
    if (discoveryState == BROADCASTING) return processDiscoveryServer();
    if (allowLocalSearch) processDiscoveryClient(dt);
    if (discoveryState == SEARCHING && GameWorld->isAllowOnlineMultiplayer()) processLobbySearch(dt);
}

// Logs at most one invalid packet a second.
void DiscoveryService::warn(const std::string& about, const Datagram& datagram) {
    if (quiet > 0) return;
    quiet = SECONDS_BETWEEN_WARNINGS;
    constexpr size_t LOGGED_BYTES = 32;
    Bytes start(datagram.bytes.begin(),
                datagram.bytes.begin() + long(std::min(LOGGED_BYTES, datagram.bytes.size())));
    Logger->warn(about + toJson(Value(start)));
}

// ---- the local network: handles one valid packet a frame ----

// The next valid packet. Skips invalid ones, as a flood of them could hide all others.
std::optional<Datagram> DiscoveryService::nextGood(Datagrams& from, const char* complaint,
                                                   bool (*isGood)(const Datagram&)) {
    for (int patience = MOST_INVALID_PACKETS_PER_FRAME; patience > 0; --patience) {
        auto datagram = from.next();
        if (!datagram || isGood(*datagram)) return datagram;
        warn(complaint, *datagram);
    }
    return {};
}

void DiscoveryService::sendDiscoveryPacket() {
    for (auto& network : broadcastAddresses()) discoveryClient->send(network, discoveryPort, REQUEST);
}

void DiscoveryService::processDiscoveryClient(double dt) {
    auto isAnswer = [](const Datagram& datagram) {
        return datagram.bytes.size() > 2 && datagram.bytes[0] == 0 && datagram.bytes[1] == 1;
    };
    if (auto datagram = nextGood(*discoveryClient, "Invalid response packet: ", isAnswer)) {
        auto in = PackedByteStream::fromBytes(datagram->bytes);
        in.decodeU16(); // the packet type
        LocalServer server{.ipAddress = datagram->address, .port = in.decodeU16()};
        server.version = plain(in.decodeVar().text());
        server.username = plain(in.decodeVar().text());
        if (!in.ok() || server.port == 0) return;
        auto known = std::ranges::find_if(discoveredServers, [&](const LocalServer& each) {
            return each.ipAddress == server.ipAddress && each.port == server.port;
        });
        if (known != discoveredServers.end())
            known->version = server.version;
        else if (discoveredServers.size() < MOST_SERVERS)
            discoveredServers.push_back(server);
        else
            return;
        serverFound(server);
        if (!discoveryClient) return; // a handler of the signal has joined the game, which ended the search
    }
    enetDiscoveryTime -= dt;
    if (enetDiscoveryTime > 0) return;
    clearServers();
    sendDiscoveryPacket();
    enetDiscoveryTime = ENET_DISCOVERY_TIME;
}

void DiscoveryService::processDiscoveryServer() {
    auto isRequest = [](const Datagram& datagram) { return datagram.bytes == REQUEST; };
    if (!discoveryServer->isOpen()) return;
    auto datagram = nextGood(*discoveryServer, "Invalid discovery packet: ", isRequest);
    if (!datagram) return;
    PackedByteStream answer;
    answer.encodeU8(0);
    answer.encodeU8(1);
    answer.encodeU16(NetworkService::ENET_LISTEN_PORT);
    answer.encodeVar(GameWorld->version);
    answer.encodeVar(Platform->getUsername());
    discoveryServer->send(datagram->address, datagram->port, answer.data);
}

// ---- lobbies: a search goes on to its end, even if the join panel closes ----

void DiscoveryService::processLobbySearch(double dt) {
    if (lobbySearchState != WAITING) return;
    lobbyDiscoveryTime -= dt;
    if (lobbyDiscoveryTime > 0) return;
    lobbySearchState = SEARCH_RUNS;
    Platform->findLobbies();
}
void DiscoveryService::searchEnded(LobbySearchState next) {
    if (lobbySearchState != SEARCH_RUNS) return;
    lobbySearchState = next;
    if (next == ERROR) return;
    lobbyDiscoveryTime = LOBBY_DISCOVERY_TIME;
    clearLobbies();
}
void DiscoveryService::tellLobby(const Dict& data) {
    if (discoveryState != SEARCHING) return;
    PlatformLobby lobby{plain(data.get("name").text()), data.get("id").text(),
                        data.get("host_platform_user_id").text(), data.get("host_platform_id").text(),
                        plain(data.get("version", "Unknown Version"))};
    if (lobby.lobbyName.empty() && !GameWorld->devMode)
        return Logger->error("Lobby found with empty name, data: " + toJson(data));
    lobbyFound(lobby);
}
