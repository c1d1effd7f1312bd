/*
 * Turns ids into numbers and back, names players, and converts positions between the world and a
 * team's Kolv. The functions keep no state of their own: they read the Lobby, the Level, the
 * Tarrows and the options at the moment of the call, so a result can change with them. Unknown
 * input mostly ends in a fallback value instead of a failure, so callers that must notice it have
 * to check first.
 */
#include "systems/Utils.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"

namespace {
// The prefix is cut off only if it is there, so "player12" and a bare "12" both give 12.
int numberBehind(std::string_view prefix, std::string_view id) {
    return int(digitsOf(id.starts_with(prefix) ? id.substr(prefix.size()) : id));
}
// The place in this list is the number that stands for the platform, from 0 for the dummy to 4 for
// Switch. Append new ones at the end, or existing numbers change their meaning.
constexpr std::string_view PLATFORMS[] = {Const::PLATFORM_ID_DUMMY, Const::PLATFORM_ID_STEAM,
                                          Const::PLATFORM_ID_XBOX, Const::PLATFORM_ID_PSN,
                                          Const::PLATFORM_ID_SWITCH};
template <class List> int placeIn(const List& list, std::string_view wanted) {
    auto found = std::ranges::find(list, wanted);
    return found == std::end(list) ? -1 : int(found - std::begin(list));
}
} // namespace

int Utils::encodePlayerId(Text id) { return numberBehind("player", id); }
int Utils::encodeTeamId(Text id) { return numberBehind("team", id); }
int Utils::encodeTechId(Text id) { return numberBehind("tarrow", id); }
int Utils::encodeColorId(Text id) { return numberBehind("color", id); }
int Utils::encodeSkinId(Text id) { return numberBehind("skin", id); }

int Utils::encodePlatformId(Text id) { return placeIn(PLATFORMS, id); }
std::string Utils::decodePlatformId(int code) {
    // Numbers outside the list, including the -1 of an unknown id, become the dummy platform.
    return std::string(PLATFORMS[code >= 0 && code < int(std::size(PLATFORMS)) ? code : 0]);
}
int Utils::encodeMonsterType(Text name) {
    int type = placeIn(content::monsterNames, name);
    if (type < 0) Logger->error("Unknown Monster Type: " + std::string(name));
    // An unknown name is logged and then sent as 0, the first monster in the list, so the result
    // is never negative.
    return std::max(type, 0);
}
std::string Utils::decodeMonsterType(int type) {
    auto& names = content::monsterNames;
    if (type >= 0 && type < int(names.size())) return std::string(names[size_t(type)]);
    Logger->error("Unknown Monster Type: " + std::to_string(type));
    return "walker";
}

// ---- players ----

int Utils::getNextPlayerColor() {
    // Other colours are not counted. With wearers {1, 1, 0, 0} the result is 2, because
    // min_element returns the first of equal minima.
    constexpr int COLOURS = 4;
    int wearers[COLOURS] = {};
    for (Tarrow* tarrow : Tarrows->getAll())
        if (int colour = encodeColorId(tarrow->colorId); colour >= 0 && colour < COLOURS) ++wearers[colour];
    return int(std::ranges::min_element(wearers) - wearers);
}
// The name of the player's account, or "Player 2" without one. If two players have the same account, the
// second one is called "Name 1".
std::string Utils::getPlayerName(const std::string& playerId, int peerId, int deviceId) {
    auto member = Network->isOfflineMode() ? nullptr : Lobby->getMember(peerId, deviceId);
    if (!member || member->platformUserName.empty()) return capitalised(playerId);
    int before = 0;
    for (auto& other : Lobby->members) {
        if (other == member) break;
        // Counts earlier members with the same account, so the first keeps the plain name and a
        // third becomes "Name 2". The numbers follow the order of the Lobby's members.
        before += other->platformUserId == member->platformUserId;
    }
    return member->platformUserName + (before ? " " + std::to_string(before) : "");
}
std::vector<std::string> Utils::getLocalTeams(int peerId) {
    std::vector<std::string> teams;
    for (auto& member : Lobby->members)
        if (member->peerId == peerId) teams.push_back(decodeTeamId(member->teamId));
    return teams;
}
std::string Utils::getLocalTeamId(int peerId) {
    auto teams = getLocalTeams(peerId);
    if (teams.empty()) return "";
    // All teams must equal the first: team1, team1, team2 counts 2 of 3 and gives "mixed".
    return std::ranges::count(teams, teams[0]) == long(teams.size()) ? teams[0] : "mixed";
}
// The dash keeps pairs apart: 1 and 12 give "1-12", 11 and 2 give "11-2".
std::string Utils::getPeerDeviceCompositeKey(int peerId, int deviceId) {
    return std::to_string(peerId) + "-" + std::to_string(deviceId);
}

std::string Utils::getFullUpgradeId(const std::string& id, const std::string& teamId,
                                    const std::string& playerId) {
    // An id that already names an owner stays as it is, so a second call adds nothing.
    if (id.find("team") != id.npos || id.find("player") != id.npos) return id;
    size_t dot = id.find('.');
    // Only the part before the first dot counts: for player2, "tarrow1.drill" becomes
    // "player2.tarrow1.drill".
    bool ofTarrow = dot != id.npos && id.substr(0, dot).find("tarrow") != id.npos;
    auto gadget = Data->find(Data->gadgets, id);
    return (ofTarrow || (gadget && isWorn(*gadget)) ? playerId : teamId) + "." + id;
}

// ---- around the Kolv ----

Vec2 Utils::getPositionRelativeToKolv(Vec2 position, Text teamId) {
    // Only x is shifted; y stays that of the world, as the entrance heights in Const expect.
    return position - Vec2(getKolvPosition(teamId).x, 0);
}
Vec2 Utils::getGlobalFromLocalKolvPosition(Vec2 position, Text teamId) {
    return position + Vec2(getKolvPosition(teamId).x, 0);
}
Vec2 Utils::getKolvPosition(Text teamId) { return Level->placeOf(teamId).value_or(Vec2()); }
// With the Kolv at x 500, the position (470, 50) becomes (-30, 50) and lies inside; the limits
// themselves are outside. The check for the Kolv is needed because getKolvPosition gives zero for
// a missing place.
bool Utils::isPositionInSecondaryStation(Vec2 position, Text teamId) {
    Vec2 own = getPositionRelativeToKolv(position, teamId);
    return Level->getKolv(teamId) && own.y > Const::KOLV_CELLAR_ENTRANCE_Y &&
           own.y < Const::KOLV_SECONDARY_STATION_ENTRANCE_Y &&
           own.x < Const::KOLV_SECONDARY_STATION_ENTRANCE_X;
}

// ---- the rest ----

Vec2 Utils::parseVector(const Value& value) {
    if (!value.isText()) return value.vec2();
    auto read = fromText(value.text());
    return read ? read->vec2() : Vec2();
}
bool Utils::isPlainId(Text id) {
    return std::ranges::all_of(id, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
               c == '_';
    });
}
double Utils::convertGamepadAxisInput(double axis) {
    double dead = Options->gamepadStickDeadZone;
    // Rescales the rest of the way so that the value doesn't jump at the edge: with a dead zone of
    // 0.2, 0.6 gives 0.5 and -0.6 gives -0.5.
    return std::fabs(axis) <= dead ? 0 : (axis - sign(axis) * dead) / (1 - dead);
}
std::string Utils::clipText(Text text, size_t most, bool addEllipsis) {
    if (lengthOf(text) <= most) return std::string(text);
    // The ellipsis comes on top of the limit, so the result can be three characters longer than
    // most.
    return firstOf(text, most) + (addEllipsis ? "..." : "");
}
