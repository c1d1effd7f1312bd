// Helpers for the whole game: they turn ids into the numbers used in packets, find places around the Kolv,
// and name players.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Random.h"

class AnimatedSprite;
class Node;
class PackedByteStream;

struct Utils {
    using Text = std::string_view;

    // ---- ids and their numbers: "player12" is 12, a text without digits 0 ----
    static int encodePlayerId(Text id);
    static int encodeTeamId(Text id);
    static int encodeTechId(Text id); // number of a Tarrow: 1 for "tarrow1"
    static int encodeColorId(Text id);
    static int encodeSkinId(Text id);
    static std::string decodePlayerId(int number) { return "player" + std::to_string(number); }
    static std::string decodeTeamId(int number) { return "team" + std::to_string(number); }
    static std::string decodeTechId(int number) { return "tarrow" + std::to_string(number); }
    static std::string decodeColorId(int number) { return "color" + std::to_string(number); }
    static int encodePlatformId(Text id); // -1 for an unknown one
    static std::string decodePlatformId(int code);
    static int encodeMonsterType(Text name);
    static std::string decodeMonsterType(int type);

    static std::string getSideStringFromBool(bool right) { return right ? "right" : "left"; }
    static bool getSideBoolFromString(Text side) { return side == "right"; }
    static std::string getOtherSide(Text side) { return side == "right" ? "left" : "right"; }

    // ---- players ----
    static std::string getPlayerName(const std::string& playerId, int peerId, int deviceId);
    static std::vector<std::string> getLocalTeams(int peerId); // the team of each player at a peer's machine
    static std::string getLocalTeamId(int peerId);             // "mixed" if its players are in several teams
    static int getNextPlayerColor();                           // a colour worn by the fewest Tarrows
    static std::string getPeerDeviceCompositeKey(int peerId, int deviceId);
    // Puts the owner before the id: the player for upgrades of a Tarrow and for gadgets that it wears, else
    // the team.
    static std::string getFullUpgradeId(const std::string& id, const std::string& teamId,
                                        const std::string& playerId);

    // ---- places around a team's Kolv ----
    static Vec2 getPositionRelativeToKolv(Vec2 position, Text teamId);
    static Vec2 getGlobalFromLocalKolvPosition(Vec2 position, Text teamId);
    static Vec2 getKolvPosition(Text teamId);
    static bool isPositionInSecondaryStation(Vec2 position, Text teamId);

    // True if the id has only letters, digits, "-" and "_", or is empty. Ids from files and peers become
    // parts of paths, so others are refused.
    static bool isPlainId(Text id);

    // ---- the state of a sprite in a packet ----
    static void encodeAnimatedSprite2dState(PackedByteStream& out, const AnimatedSprite& sprite);
    static void decodeAnimatedSprite2dState(PackedByteStream& in, AnimatedSprite& sprite);

    // ---- the rest ----
    static Vec2 parseVector(const Value& value);        // also reads the text "(3, 4)"
    static double convertGamepadAxisInput(double axis); // 0 at the edge of the dead zone, 1 at the end
    static std::string clipText(Text text, size_t most, bool addEllipsis = false);
};
