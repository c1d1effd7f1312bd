/*
 * Searches for games on the local network and through the platform's lobbies, and answers such
 * searches as a host. `frame` drives it all by the current state: a host answers at most one
 * request a frame, while a searching player reads at most one answer a frame, broadcasts its own
 * request when the countdown ends, and starts lobby searches whose results come back through the
 * platform's signals. Starting to search closes the host's socket and the reverse.
 */
#include "systems/network/Discovery.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/net/Addresses.h"
#include "game/GameWorld.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/network/SentName.h"
#include "systems/platform/Platform.h"
#include <algorithm>

REGISTER(DiscoveryService, c) {}

namespace {
// The two bytes are the packet type. An answer begins with 0, 1 instead, so a request that comes
// back isn't taken for an answer.
const Bytes REQUEST{0, 0};
constexpr size_t LONGEST_TEXT_LETTERS = 24;
constexpr size_t MOST_SERVERS = 50; // no real network has more hosts: the rest are forged answers
constexpr double SECONDS_BETWEEN_WARNINGS = 1;
// Packets that need no answer are skipped, as a flood of them could hide all others.
constexpr int MOST_SKIPPED_PER_FRAME = 1000;
constexpr double SECONDS_BETWEEN_ANSWERS = 0.5; // to the same player, who searches once a second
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
    // `processLobbySearch` starts just from WAITING, so after an error opening the panel again is
    // what allows another try. A search that still runs keeps its state, as its end has yet to be
    // reported.
    if (lobbySearchState == ERROR) lobbySearchState = WAITING;
    discoveryState = SEARCHING;
    setFraming(true);
}
void DiscoveryService::stopDiscovering() {
    // While this peer hosts, the state is BROADCASTING, so a late call from the search side
    // doesn't stop the host's answers.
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
    // Takes the game's speed out again, so that the pauses below are counted in real seconds.
    dt /= Program::current->timeScale;
    quiet -= dt;
    if (discoveryState == BROADCASTING) return processDiscoveryServer(dt);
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

// ---- the local network: handles one packet a frame ----

std::optional<Datagram> DiscoveryService::next(Datagrams& from,
                                               const std::function<bool(const Datagram&)>& isWanted) {
    // An empty result means either that no packet is left or that the limit is used up. In the
    // second case the next frame goes on with the rest.
    for (int patience = MOST_SKIPPED_PER_FRAME; patience > 0; --patience) {
        auto datagram = from.next();
        if (!datagram || isWanted(*datagram)) return datagram;
    }
    return {};
}

void DiscoveryService::sendDiscoveryPacket() {
    for (auto& network : broadcastAddresses()) discoveryClient->send(network, discoveryPort, REQUEST);
}

void DiscoveryService::processDiscoveryClient(double dt) {
    auto isAnswer = [this](const Datagram& datagram) {
        // The size is tested first, so that both bytes of the type exist before they are read.
        if (datagram.bytes.size() > 2 && datagram.bytes[0] == 0 && datagram.bytes[1] == 1) return true;
        return warn("Invalid response packet: ", datagram), false;
    };
    if (auto datagram = next(*discoveryClient, isAnswer)) {
        auto in = PackedByteStream::fromBytes(datagram->bytes);
        in.decodeU16(); // the packet type
        LocalServer server{.ipAddress = datagram->address, .port = in.decodeU16()};
        server.version = sentName(in.decodeVar().text(), LONGEST_TEXT_LETTERS);
        server.username = sentName(in.decodeVar().text(), LONGEST_TEXT_LETTERS);
        // One test after all the reads is enough to drop a packet that ended early. Port 0 can't
        // be joined.
        if (!in.ok() || server.port == 0) return;
        // The list is kept between searches, so a host that answers again is found here by address
        // and port. It is still signalled below, because `clearServers` has told listeners to drop
        // it.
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

void DiscoveryService::processDiscoveryServer(double dt) {
    if (!discoveryServer->isOpen()) return;
    // The whole set is emptied at once, not each entry after its own half second. A player
    // answered 0.1 seconds before that can get the next answer right after it.
    if ((untilForgotten -= dt) <= 0) answered.clear(), untilForgotten = SECONDS_BETWEEN_ANSWERS;
    auto isNewRequest = [this](const Datagram& datagram) {
        if (datagram.bytes != REQUEST) return warn("Invalid discovery packet: ", datagram), false;
        // `second` is false if this address and port were already answered. `next` then skips the
        // packet without a warning and can still reach another player's request in the same frame.
        return answered.emplace(datagram.address, datagram.port).second;
    };
    auto datagram = next(*discoveryServer, isNewRequest);
    if (!datagram) return;
    // The order and widths must match the reads in `processDiscoveryClient`: two type bytes, the
    // port, the version, the name.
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
    // Set before the call, because `searchEnded` ignores a result that arrives in another state,
    // even one given during the call.
    lobbySearchState = SEARCH_RUNS;
    Platform->findLobbies();
}
void DiscoveryService::searchEnded(LobbySearchState next) {
    if (lobbySearchState != SEARCH_RUNS) return;
    lobbySearchState = next;
    if (next == ERROR) return;
    // Counted from the end of a search, so a slow one isn't followed at once by the next. After an
    // error no countdown starts.
    lobbyDiscoveryTime = LOBBY_DISCOVERY_TIME;
    clearLobbies();
}
void DiscoveryService::tellLobby(const Dict& data) {
    // A search can outlast the join panel, and its late results are dropped here.
    if (discoveryState != SEARCHING) return;
    PlatformLobby lobby{sentName(data.get("name").text(), LONGEST_TEXT_LETTERS), data.get("id").text(),
                        data.get("host_platform_user_id").text(), data.get("host_platform_id").text(),
                        sentName(data.get("version", "Unknown Version"), LONGEST_TEXT_LETTERS)};
    if (lobby.lobbyName.empty() && !GameWorld->devMode)
        return Logger->error("Lobby found with empty name, data: " + toJson(data));
    lobbyFound(lobby);
}
