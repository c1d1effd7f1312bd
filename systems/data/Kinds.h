// Reads from a record to whom an upgrade belongs, and what is special about a Tarrow, Kolv or game mode.
#pragma once
#include "systems/data/Upgrade.h"

// The slot for gadgets that a Tarrow wears.
constexpr std::string_view SUIT = "tarrowsuit";
inline bool isAtKolv(std::string_view slot) {
    constexpr std::string_view PLACES[] = {"primarygadget", "cellar", "kolvsurface", "kolvbackside",
                                           "mineshaft"};
    return std::ranges::find(PLACES, slot) != std::end(PLACES);
}
// True if each Tarrow has its own copy; all other gadgets belong to the team.
inline bool isWorn(const Upgrade& record) { return holds(record.takeslots, SUIT); }

// Reads a special field of a record: traitOf("kolv1", "primaryweapon"). None if the record lacks it.
Value traitOf(std::string_view id, std::string_view field);
// ---- game modes ----
inline int teamsIn(std::string_view mode) { return int(traitOf(mode, "teams").whole(1)); }
// Whether the players of this mode choose the size of the mine, and with it the difficulty.
inline bool hasChosenMine(std::string_view mode) { return traitOf(mode, "needs") == Value("mapsize"); }
