// Names and numbers for the whole game. Data files, saves and packets contain the texts: don't change them.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Numbers.h"
#include <array>
#include <string_view>

// Keeps the ids, numbers and small lookup tables that the rest of the game refers to by name, all
// of them fixed at compile time. The struct has static members only, so it carries no state and
// can be read through the type or through the CONST object at the end. Several tables are built
// from constants declared above them, so a constant has to come before its table. Pairs of id and
// text are read with find, while the comparison table leads from an operator's text to the
// function that carries it out.
struct Const {
    using Text = std::string_view;

    // Unlike the enums below, this one is unscoped: FULL, DEMO, PLAYTEST and EXHIBITION are
    // themselves names in Const, so no other member may be called the same.
    enum BUILD_TYPE { FULL, DEMO, PLAYTEST, EXHIBITION };
    enum class ENTER_PLAY_MODE { Level, Title, Loadout };
    enum class ENTER_GAME_MODE { RELIC, VERSUS };
    // The values start at 0, so ONE_PLAYER is 0 and TWO_PLAYERS is 1: add one to get the number of
    // players.
    enum class ENTER_PLAYERS_NMB { ONE_PLAYER, TWO_PLAYERS };
    enum class ENTER_KOLV { KOLV_1, KOLV_2, KOLV_3, KOLV_4 };
    enum class DEV_ENTER_MULTIPLAYER_MODE { SINGLE, SPLIT, NETWORK };
    // The position in the array is the value of ENTER_KOLV: KOLV_3 has the value 2 and entry 2 is
    // "kolv3". Reordering either one breaks the match, and as the enum is scoped, the index needs
    // a cast.
    static constexpr std::array<Text, 4> ENTER_KOLV_TO_STRING_ID{"kolv1", "kolv2", "kolv3", "kolv4"};
    static constexpr Text EDITOR_CONF_PATH = "addons/kolv_editor_ext/kolv_editor_conf";

    // ---- directions and geometry ----
    static constexpr std::array<Vec2i, 4> DIRECTIONS{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}};
    static constexpr std::array<Vec2i, 4> DIAGONALS{{{1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};
    // The first four entries repeat DIRECTIONS and the last four DIAGONALS, in the same order, so
    // an index below 4 is a straight step. Keep the three lists in step when changing one.
    static constexpr std::array<Vec2i, 8> DIRECTIONS_AND_DIAGONALS{
        {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};
    // The point itself comes first, then 24 units to each side along y and along x. These are
    // distances in Vec2, not cell steps like the Vec2i lists above.
    static constexpr std::array<Vec2, 5> PATHFINDING_OFFSETS{{{0, 0}, {0, 24}, {0, -24}, {24, 0}, {-24, 0}}};
    static constexpr Vec2 BASE_RESOLUTION{1920, 1080};
    static constexpr Vec2 TILE_OFFSET{0, 82}; // position of cell (0, 0) in the world
    static constexpr int TILEMAP_INVALID_CELL = -1;
    static constexpr double PI_HALF = PI / 2;
    static constexpr double PixelPerKilometer = 0.00012;
    // More than the four local players that have a view bit below, and more than the four colours
    // that Utils::getNextPlayerColor hands out, so in a full game players share colours.
    static constexpr int MAX_NMB_OF_PLAYERS = 8;
    static constexpr int VERSUS_IRONDELIVERY_WIN = 200;

    // Utils.h writes "left" and "right" out as literals in its side helpers, so these two texts
    // have to stay equal to those.
    static constexpr Text LEFT = "left", RIGHT = "right", TOP = "top", CENTER = "center",
                          LEFT_LOW = "left_low", RIGHT_LOW = "right_low", LEFT_HIGH = "left_high",
                          RIGHT_HIGH = "right_high";

    // Numbers of the bits in Node2D::viewBits. All views draw nodes with the first bit; each of the others
    // belongs to the view of one local player.
    static constexpr int CANVAS_LAYER_BIT_ALL = 0, CANVAS_LAYER_BIT_FIRST_LOCAL_PLAYER = 1,
                         CANVAS_LAYER_BIT_SECOND_LOCAL_PLAYER = 2, CANVAS_LAYER_BIT_THIRD_LOCAL_PLAYER = 3,
                         CANVAS_LAYER_BIT_FOURTH_LOCAL_PLAYER = 4;

    // Names and texts don't match word for word: MONSTER_SPAWN_FLY_TOP is "fly_top_center" and
    // MONSTER_SPAWN_FLY_LEFT is "fly_onscreen_left". When tracing a place from a data file, search
    // for the text, not for a name made from it.
    static constexpr Text MONSTER_SPAWN_FLY_TOP = "fly_top_center",
                          MONSTER_SPAWN_FLY_TOP_CORNER_LEFT = "fly_top_corner_left",
                          MONSTER_SPAWN_FLY_TOP_CORNER_RIGHT = "fly_top_corner_right",
                          MONSTER_SPAWN_FLY_LOW_LEFT = "fly_low_left",
                          MONSTER_SPAWN_FLY_HIGH_LEFT = "fly_high_left",
                          MONSTER_SPAWN_FLY_LOW_LEFT_LOW = "fly_low_left_low",
                          MONSTER_SPAWN_FLY_LOW_RIGHT = "fly_low_right",
                          MONSTER_SPAWN_FLY_HIGH_RIGHT = "fly_high_right",
                          MONSTER_SPAWN_FLY_LOW_RIGHT_LOW = "fly_low_right_low",
                          MONSTER_SPAWN_FLY_LEFT = "fly_onscreen_left",
                          MONSTER_SPAWN_FLY_RIGHT = "fly_onscreen_right",
                          MONSTER_SPAWN_FLY_CENTER = "fly_onscreen_center";

    // ---- what tiles hold and Tarrows carry ----
    static constexpr Text BORDER = "border", IRON = "iron", WATER = "water", SAND = "sand", GADGET = "gadget",
                          RELIC = "relic", RELICSWITCH = "relicswitch", POWERCORE = "powercore",
                          NEST = "nest", EGG = "egg", SEED = "seed", TREAT = "treat", PACK = "pack",
                          CAVEBOMB = "cavebomb", SPORE = "spore", MINE = "mine", DRILLBOT = "drillbot",
                          EXTRACTOR = "extractor", TELEPORTER = "teleporter";
    static constexpr Text MONSTER_SMALL = "small", MONSTER_MEDIUM = "medium", MONSTER_LARGE = "large";

    // ---- keys of a loadout's mode configuration ----
    static constexpr Text MODE_CONFIG_MAP_ARCHETYPE = "mapsize",
                          MODE_CONFIG_WORLDMODIFIERS = "world-modifiers",
                          MODE_CONFIG_PRESTIGE_VARIANT = "variant",
                          MODE_CONFIG_PRESTIGE_FRIENDLY_MODE = "friendly-mode",
                          MODE_CONFIG_ASSIGNMENT = "assignment",
                          MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE = "challenge-mode",
                          MODE_CONFIG_ADDITIONAL_GADGETS = "additional-gadgets",
                          MODE_CONFIG_VERSUSMODIFIERS = "versus-modifiers-", // the team's id is appended
        MODE_CONFIG_VERSUS_WINCONDITION = "versus-wincondition";

    // ---- maps, modes, difficulties ----
    static constexpr Text MAP_SMALL = "regular-small", MAP_MEDIUM = "regular-medium",
                          MAP_LARGE = "regular-large", MAP_HUGE = "regular-huge";
    // Leads from a map's id to the key of its label: find(mapSizesStringsById, MAP_HUGE) gives
    // "loadout.mapsize.huge". The label's ending differs from the id, so it can't be had by adding
    // a prefix.
    static constexpr std::array<std::pair<Text, Text>, 4> mapSizesStringsById{{
        {MAP_SMALL, "loadout.mapsize.small"},
        {MAP_MEDIUM, "loadout.mapsize.medium"},
        {MAP_LARGE, "loadout.mapsize.large"},
        {MAP_HUGE, "loadout.mapsize.huge"},
    }};

    static constexpr Text MODE_RELICHUNT = "relichunt", MODE_PRESTIGE = "prestige",
                          MODE_ASSIGNMENTS = "assignments", MODE_VERSUS = "versus", MODE_COOP = "coop",
                          MODE_COLONIZATION = "colonization";
    // Compare these as whole texts. Each begins with MODE_PRESTIGE, and "prestige-pro" is also the
    // beginning of "prestige-provocation", so a test by prefix would take one variant for another.
    static constexpr Text MODE_PRESTIGE_ENDLESS = "prestige-endless",
                          MODE_PRESTIGE_COUNTDOWN = "prestige-countdown",
                          MODE_PRESTIGE_MINER = "prestige-miner", MODE_PRESTIGE_PRO = "prestige-pro",
                          MODE_PRESTIGE_PROVOCATION = "prestige-provocation",
                          MODE_PRESTIGE_COBALT = "prestige-cobalt";
    static constexpr Text MODE_ASSIGNMENT_MINOR_VISION = "minorvision",
                          MODE_VERSUS_WINCONDITION_DEATHMATCH = "deathmatch",
                          MODE_VERSUS_WINCONDITION_IRONDELIVERY = "irondelivery";

    static constexpr Text DIFFICULTY_RELAXED = "difficulty-relaxed", DIFFICULTY_HARD = "difficulty-hard",
                          DIFFICULTY_BRUTAL = "difficulty-brutal", DIFFICULTY_YAFI = "difficulty-yafi";
    // The numbers have a gap: 1 has no entry, so find(difficultyIdByInt, 1) gives an empty text. A
    // caller that accepts free numbers has to deal with that.
    static constexpr std::array<std::pair<int, Text>, 4> difficultyIdByInt{
        {{2, DIFFICULTY_YAFI}, {0, DIFFICULTY_BRUTAL}, {-1, DIFFICULTY_HARD}, {-2, DIFFICULTY_RELAXED}}};
    // Has the same numbers as difficultyIdByInt but other words: 0 is "difficulty-brutal" there
    // and "loadout.difficulty.medium" here. Go through the number to get from one to the other,
    // and give a new difficulty a row in both.
    static constexpr std::array<std::pair<int, Text>, 4> difficultyStringByInt{
        {{2, "loadout.difficulty.hard"},
         {0, "loadout.difficulty.medium"},
         {-1, "loadout.difficulty.easy"},
         {-2, "loadout.difficulty.veryeasy"}}};
    // Looks a key up in one of the tables above; empty if it is missing.
    template <class Table, class Key> static constexpr Text find(const Table& table, Key key) {
        // Goes through the rows in order and takes the first match, so a second row with the same
        // key would never be found. The result is a Text, so LAYER_NAMES and COMPARISONS, whose
        // second parts are a number and a function, can't be searched with it.
        for (auto& [known, text] : table)
            if (known == key) return text;
        return {};
    }

    // ---- physics layers, counted from 1 ----
    static constexpr int LAYER_TILE_COLLISION = 1, LAYER_DROP_COLLISION = 2, LAYER_USABLES = 3,
                         LAYER_DROP_KOLV_BORDER = 4, LAYER_TUNNEL_PARTICLES = 5, LAYER_CARRYABLES = 6,
                         LAYER_KOLV_DROP = 7, LAYER_WEAPONS = 8, LAYER_MONSTER_PROJECTILES = 9,
                         LAYER_KOLV_EXTERNAL = 10, LAYER_LIFT_RIGID = 11, LAYER_LIFT_KINEMATIC = 12,
                         LAYER_SWARM = 13, LAYER_DRONES = 14, LAYER_PLAYER = 15,
                         LAYER_TILE_COLLISION_GADGETS = 16, LAYER_BACK_LAYER_COLLISIONS = 17,
                         LAYER_WEAPONS_ENVIRONMENT = 18, LAYER_TARROW_PROJECTILE = 21, LAYER_GROUND = 25;
    // A barrier at each Kolv keeps out the players of the other team: LAYER_BLOCKER_TEAM_1 stops those of
    // team 1, so it is the layer of the barrier at the Kolv of team 2.
    static constexpr int LAYER_BLOCKER_TEAM_1 = 28, LAYER_BLOCKER_TEAM_2 = 29;
    // The numbers 19, 20, 22 to 24, 26 and 27 have no name here. A new layer also needs a row in
    // LAYER_NAMES and a larger size there: a row too many doesn't compile, but a size too large
    // silently leaves an empty name with layer 0 at the end.
    static constexpr int LAYER_CARRIED_DROP_COLLISION = 30, LAYER_TENTACLE_ATTACHABLE = 31;
    // The layers' names in scenes: `mask: [WEAPONS, GROUND]`.
    static constexpr std::array<std::pair<Text, int>, 24> LAYER_NAMES{{
        {"TILE_COLLISION", LAYER_TILE_COLLISION},
        {"DROP_COLLISION", LAYER_DROP_COLLISION},
        {"USABLES", LAYER_USABLES},
        {"DROP_KOLV_BORDER", LAYER_DROP_KOLV_BORDER},
        {"TUNNEL_PARTICLES", LAYER_TUNNEL_PARTICLES},
        {"CARRYABLES", LAYER_CARRYABLES},
        {"KOLV_DROP", LAYER_KOLV_DROP},
        {"WEAPONS", LAYER_WEAPONS},
        {"MONSTER_PROJECTILES", LAYER_MONSTER_PROJECTILES},
        {"KOLV_EXTERNAL", LAYER_KOLV_EXTERNAL},
        {"LIFT_RIGID", LAYER_LIFT_RIGID},
        {"LIFT_KINEMATIC", LAYER_LIFT_KINEMATIC},
        {"SWARM", LAYER_SWARM},
        {"DRONES", LAYER_DRONES},
        {"PLAYER", LAYER_PLAYER},
        {"TILE_COLLISION_GADGETS", LAYER_TILE_COLLISION_GADGETS},
        {"BACK_LAYER_COLLISIONS", LAYER_BACK_LAYER_COLLISIONS},
        {"WEAPONS_ENVIRONMENT", LAYER_WEAPONS_ENVIRONMENT},
        {"TARROW_PROJECTILE", LAYER_TARROW_PROJECTILE},
        {"GROUND", LAYER_GROUND},
        {"BLOCKER_TEAM_1", LAYER_BLOCKER_TEAM_1},
        {"BLOCKER_TEAM_2", LAYER_BLOCKER_TEAM_2},
        {"CARRIED_DROP_COLLISION", LAYER_CARRIED_DROP_COLLISION},
        {"TENTACLE_ATTACHABLE", LAYER_TENTACLE_ATTACHABLE},
    }};

    // ---- the Kolv's entrances: y in the world, x from the Kolv's middle ----
    static constexpr double KOLV_CELLAR_ENTRANCE_Y = 33, KOLV_SECONDARY_STATION_ENTRANCE_Y = 63,
                            KOLV_SECONDARY_STATION_ENTRANCE_X = -18, KOLV_CUPOLA_ENTRANCE_Y = -8;

    // ---- tutorials, platforms, the rest ----
    enum TutorialState { TUTORIAL_LISTENING = 1, TUTORIAL_DISPLAYING, TUTORIAL_TIMEDOUT, TUTORIAL_CONFIRMED };
    // The case matters, as "XBL" is in capitals and the others are not. The number of a platform
    // comes from its place in the list PLATFORMS in Utils.cpp, not from the order here.
    static constexpr Text PLATFORM_ID_DUMMY = "dummy", PLATFORM_ID_STEAM = "steam", PLATFORM_ID_XBOX = "XBL",
                          PLATFORM_ID_PSN = "psn", PLATFORM_ID_SWITCH = "switch";
    static constexpr Text SHOW_MESSAGE = "show-message", RESOURCE_PACKER_SPRITE_NAME = "ResourceSprite";
    // Ids of mods ("author-mod") that are allowed in prestige runs.
    static constexpr std::array<Text, 0> PRESTIGE_WHITELIST_MOD_IDS{};

    // ---- the operators of property checks; there is no strict "<" or ">" ----
    static bool equal(const Value& a, const Value& b) { return a == b; }
    // Built from == so that it is the exact opposite of equal for whatever two values are
    // compared.
    static bool notEqual(const Value& a, const Value& b) { return !(a == b); }
    static bool greaterThanEqual(const Value& a, const Value& b) { return a >= b; }
    // For whole numbers the missing strict operators can be replaced by moving the limit: "less
    // than 5" becomes "<= 4".
    static bool lessThanEqual(const Value& a, const Value& b) { return a <= b; }
    using Comparison = bool (*)(const Value&, const Value&);
    // A condition's operator text selects the function, so "<=" with 3 and 4 calls
    // lessThanEqual(3, 4) and gives true. The left value is the first argument; swapping them
    // would turn the two ordered operators round.
    static constexpr std::array<std::pair<Text, Comparison>, 4> COMPARISONS{
        {{"==", equal}, {"!=", notEqual}, {">=", greaterThanEqual}, {"<=", lessThanEqual}}};
};
// Being inline, this is one object for the whole program although many files include the header.
// CONST.IRON and Const::IRON are the same constant.
inline constexpr Const CONST{};
