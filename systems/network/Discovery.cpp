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
    Platform->lobby_search_complete.connect(this, [this] { searchEnded(WAITING); });
    Platform->lobby_search_error.connect(this, [this] { searchEnded(ERROR); });
    Platform->lobby_found.connect(this, &DiscoveryService::tellLobby);
    setFraming(false);
}

void DiscoveryService::start_discovering() {
    _allow_local_search = !BuildCustomization->has_feature("disable_lan_multiplayer");
    discovery_server.reset();
    discovered_servers.clear();
    if (_allow_local_search) discovery_client = std::make_unique<Datagrams>();
    if (lobby_search_state == ERROR) lobby_search_state = WAITING;
    discovery_state = SEARCHING;
    setFraming(true);
}
void DiscoveryService::stop_discovering() {
    if (discovery_state != SEARCHING) return;
    discovery_client.reset();
    discovery_state = NONE;
    setFraming(false);
}

// If another game uses the port, this host isn't found by searching; players can still type its address.
void DiscoveryService::start_discovery_server() {
    _allow_local_search = !BuildCustomization->has_feature("disable_lan_multiplayer");
    if (!_allow_local_search) return;
    discovery_client.reset();
    discovery_server = std::make_unique<Datagrams>(discovery_port);
    discovery_state = BROADCASTING;
    setFraming(true);
}
void DiscoveryService::stop_discovery_server() {
    discovery_server.reset();
    discovery_client.reset();
    discovery_state = NONE;
    setFraming(false);
}

void DiscoveryService::frame(double dt) {
    dt /= Program::current->timeScale;
    quiet -= dt;
    if (discovery_state == BROADCASTING) return process_discovery_server();
    if (_allow_local_search) process_discovery_client(dt);
    if (discovery_state == SEARCHING && GameWorld->is_allowOnlineMultiplayer()) process_lobby_search(dt);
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

void DiscoveryService::send_discovery_packet() {
    for (auto& network : broadcastAddresses()) discovery_client->send(network, discovery_port, REQUEST);
}

void DiscoveryService::process_discovery_client(double dt) {
    auto isAnswer = [](const Datagram& datagram) {
        return datagram.bytes.size() > 2 && datagram.bytes[0] == 0 && datagram.bytes[1] == 1;
    };
    if (auto datagram = nextGood(*discovery_client, "Invalid response packet: ", isAnswer)) {
        auto in = PackedByteStream::from_bytes(datagram->bytes);
        in.decode_u16(); // the packet type
        LocalServer server{.ip_address = datagram->address, .port = in.decode_u16()};
        server.version = plain(in.decode_var().text());
        server.username = plain(in.decode_var().text());
        if (!in.ok() || server.port == 0) return;
        auto known = std::ranges::find_if(discovered_servers, [&](const LocalServer& each) {
            return each.ip_address == server.ip_address && each.port == server.port;
        });
        if (known != discovered_servers.end())
            known->version = server.version;
        else if (discovered_servers.size() < MOST_SERVERS)
            discovered_servers.push_back(server);
        else
            return;
        server_found(server);
        if (!discovery_client) return; // a listener has joined the game, which ended the search
    }
    enet_discovery_time -= dt;
    if (enet_discovery_time > 0) return;
    clear_servers();
    send_discovery_packet();
    enet_discovery_time = ENET_DISCOVERY_TIME;
}

void DiscoveryService::process_discovery_server() {
    auto isRequest = [](const Datagram& datagram) { return datagram.bytes == REQUEST; };
    if (!discovery_server->isOpen()) return;
    auto datagram = nextGood(*discovery_server, "Invalid discovery packet: ", isRequest);
    if (!datagram) return;
    PackedByteStream answer;
    answer.encode_u8(0);
    answer.encode_u8(1);
    answer.encode_u16(NetworkService::ENET_LISTEN_PORT);
    answer.encode_var(GameWorld->version);
    answer.encode_var(Platform->get_username());
    discovery_server->send(datagram->address, datagram->port, answer.data);
}

// ---- lobbies: a search that runs when the panel closes still goes on to its end ----

void DiscoveryService::process_lobby_search(double dt) {
    if (lobby_search_state != WAITING) return;
    lobby_discovery_time -= dt;
    if (lobby_discovery_time > 0) return;
    lobby_search_state = SEARCH_RUNS;
    Platform->find_lobbies();
}
void DiscoveryService::searchEnded(LobbySearchState next) {
    if (lobby_search_state != SEARCH_RUNS) return;
    lobby_search_state = next;
    if (next == ERROR) return;
    lobby_discovery_time = LOBBY_DISCOVERY_TIME;
    clear_lobbies();
}
void DiscoveryService::tellLobby(const Dict& data) {
    if (discovery_state != SEARCHING) return;
    PlatformLobby lobby{plain(data.get("name").text()), data.get("id").text(),
                        data.get("host_platform_user_id").text(), data.get("host_platform_id").text(),
                        plain(data.get("version", "Unknown Version"))};
    if (lobby.lobby_name.empty() && !GameWorld->devMode)
        return Logger->error("Lobby found with empty name, data: " + toJson(data));
    lobby_found(lobby);
}
