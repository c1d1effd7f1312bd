// Takes a picture of a scene, or of a moment of a played run, without a screen.
#pragma once
#include "engine/math/Vec2.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct LookOrder {
    std::string scene, run, out; // `out`: the file for the picture; "": build/look.png in the project
    std::string moments;         // folder for the pictures of `run`, or else of all runs in tool/moments
    std::string palette;         // "": the palette of the run, or the first one
    std::string language;        // such as "de_DE"; "": the player's language
    // Ids of the Kolv and the Tarrow; "": those that the run has chosen. Several ids, with commas: one for
    // each team or player.
    std::string kolv, tarrow;
    std::string gadget;      // the Kolv's main gadget; several with commas
    double at = 0, zoom = 0; // zoom 0: as large as it fits
    Vec2i size{1920, 1080};
};
// Returns nothing, and a reason in `fault`, if the arguments make no sense.
std::optional<LookOrder> readLookOrder(std::vector<std::string> arguments, std::string& fault);

// The script of a played run: one deed a line, in the order of their times. A number may follow.
//     # seconds  deed     what it is done with
//     0          stage    stages/title/title     starts with this stage, not with the game's first one
//     2          stage    run                    skips the hall and starts a run
//     21.5       tap      kolv_battle            takes the weapon, if the player is in the seat
//     1.5        press    ui_accept              holds this key down until `release`
//     1.7        release  ui_accept
//     3          tap      ui_down 1              presses for a moment; 1: on the first pad, 0: the keyboard
//     30         change   team1.kolv.health=250  changes a property, as in the data files
//     0          join     1                      adds a player with this device on a split screen
//     0          world    world3                 chooses the world of the run
//     0          kolv     kolv2                  chooses the Kolv; kolv1,kolv2: one for each team
//     0          tarrow   tarrow3,tarrow4        chooses a Tarrow for each player
//     0          gadget   orchard                chooses the Kolv's main gadget
//     30         find     powercore 1            lets the second player choose what a power core becomes
//     30         near     bomb 1                 moves the second player beside this cave or chamber
//     30         drop     iron                   drops this beside the first player
//     30         buy      lift                   a free upgrade for the first team; lift 2: for the second
//     30         buy      player1.tarrow2split1  a free upgrade for one player
//     0          reward   rewardfreerolls1       switches on a reward; all: unlocks everything
//     3          panel    showdown               moves the first player to this panel in the hall
//     5          mode     versus,versus-wincondition=deathmatch 4   a run of this mode for four players
//     5          mode     relichunt,difficulty=2,world-modifiers=worldmodifiermaze+worldmodifierlongtime
//     30         monster  stag 2                 comes to the first team from the left; 2: from the right
//     40         picture  station                takes a picture of this name, if moments are asked for
struct Deed {
    enum class Kind : uint8_t {
        Stage,
        Press,
        Release,
        Tap,
        Change,
        Join,
        World,
        Kolv,
        Tarrow,
        Gadget,
        Find,
        Near,
        Drop,
        Buy,
        Reward,
        Panel,
        Mode,
        Monster,
        Picture
    };
    double at = 0;
    Kind kind = Kind::Press;
    std::string what;
    int device = 0;
};
std::optional<std::vector<Deed>> readDeeds(std::string_view text, std::string& fault);

int look(LookOrder order); // returns the program's exit code
