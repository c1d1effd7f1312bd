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
    // ids for the run; "": the first; several with commas, one for each team or player
    std::string kolv, tarrow;
    std::string gadget;      // the Kolv's main gadget; several with commas
    double at = 0, zoom = 0; // zoom 0: as large as it fits
    Vec2i size{1920, 1080};
};
// Returns nothing, and a reason in `fault`, if the arguments make no sense.
std::optional<LookOrder> readLookOrder(std::vector<std::string> arguments, std::string& fault);

// What a played run did, one deed a line, in the order of their times:
//     # seconds  deed     what it is done to
//     0          stage    stages/title/title     instead of the one that the game begins with
//     2          stage    run                    past the hall into a run at once
//     1.5        press    ui_accept              a device may follow: 0 is the keyboard, 1 the first pad
//     1.7        release  ui_accept
//     3          tap      ui_down 1              pressed for a moment
//     30         change   team1.kolv.health=250  as in the data files
//     0          join     1                      one more on a split screen, with that device
//     0          world    world3                 instead of one that the run draws
//     0          kolv     kolv2                  that the run is played with; kolv1,kolv2: one for each team
//     0          tarrow   tarrow3,tarrow4        one for each player
//     0          gadget   orchard                the Kolv's own, in place of the shield
//     30         find     powercore 1           the second player has brought one home
//     30         near     bomb 1                the second player stands before that cave or chamber
//     30         drop     iron                  lies beside the first player
//     30         buy      lift                   for the first team, without paying; lift 2: for the second
//     30         buy      player1.tarrow2split1  what a player has for the own Tarrow
//     0          reward   rewardfreerolls1       that badges have bought; all: all that one can unlock
//     3          panel    showdown               the first player flies to that one in the hall
//     5          mode     versus,versus-wincondition=deathmatch 4   a run of another mode, for four
//     5          mode     relichunt,difficulty=2,world-modifiers=worldmodifiermaze+worldmodifierlongtime
//     30         monster  stag 2                for the first team, from the left; 2: from the right
//     40         picture  station                one on the way, if moments are asked for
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
