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
    static int encode_player_id(Text id);
    static int encode_team_id(Text id);
    static int encode_tech_id(Text id); // number of a Tarrow: 1 for "tarrow1"
    static int encode_color_id(Text id);
    static int encode_skin_id(Text id);
    static std::string decode_player_id(int number) { return "player" + std::to_string(number); }
    static std::string decode_team_id(int number) { return "team" + std::to_string(number); }
    static std::string decode_tech_id(int number) { return "tarrow" + std::to_string(number); }
    static std::string decode_color_id(int number) { return "color" + std::to_string(number); }
    static int encode_platform_id(Text id); // -1 for an unknown one
    static std::string decode_platform_id(int code);
    static int encode_monster_type(Text name);
    static std::string decode_monster_type(int type);

    static std::string get_side_string_from_bool(bool right) { return right ? "right" : "left"; }
    static bool get_side_bool_from_string(Text side) { return side == "right"; }
    static std::string get_other_side(Text side) { return side == "right" ? "left" : "right"; }

    // ---- players ----
    static std::string get_player_name(const std::string& playerId, int peerId, int deviceId);
    static std::vector<std::string> get_local_teams(int peerId); // the team of each player at that machine
    static std::string get_local_team_id(int peerId);            // "mixed" if they have several
    static int get_next_player_color();                          // a colour worn by the fewest Tarrows
    static std::string get_peer_device_composite_key(int peerId, int deviceId);
    // Puts the owner before the id: the player for a Tarrow's own gadgets, else the team.
    static std::string get_full_upgrade_id(const std::string& id, const std::string& teamId,
                                           const std::string& playerId);

    // ---- places relative to the middle of a team's Kolv ----
    static Vec2 get_position_relative_to_kolv(Vec2 position, Text teamId);
    static Vec2 get_global_from_local_kolv_position(Vec2 position, Text teamId);
    static Vec2 get_kolv_position(Text teamId);
    static bool is_position_in_secondary_station(Vec2 position, Text teamId);

    // Only letters, digits, "-" and "_", as ids from files and peers become parts of paths. "" is allowed.
    static bool is_plain_id(Text id);

    // ---- the state of a sprite in a packet ----
    static void encode_animated_sprite2d_state(PackedByteStream& out, const AnimatedSprite& sprite);
    static void decode_animated_sprite2d_state(PackedByteStream& in, AnimatedSprite& sprite);

    // ---- the rest ----
    static Vec2 parse_vector(const Value& value);       // also reads the text "(3, 4)"
    static double convertGamepadAxisInput(double axis); // 0 at the edge of the dead zone, 1 at the end
    static std::string clip_text(Text text, size_t most, bool add_ellipsis = false);
};
