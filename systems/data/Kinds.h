// What a record says of its kind: where an upgrade belongs, and what is special about a Tarrow or Kolv.
#pragma once
#include "systems/data/Upgrade.h"

// Scenes go onto a Tarrow, or to a place at its team's Kolv, if they are not "tarrow", "kolv" or "hud".
constexpr std::string_view SUIT = "tarrowsuit";
inline bool isAtKolv(std::string_view slot) {
    constexpr std::string_view PLACES[] = {"primarygadget", "cellar", "kolvsurface", "kolvbackside",
                                           "mineshaft"};
    return std::ranges::find(PLACES, slot) != std::end(PLACES);
}
// Each Tarrow has its own; all others belong to the team.
inline bool isWorn(const Upgrade& record) { return holds(record.takeslots, SUIT); }

// A field that other kinds lack: traitOf("kolv1", "primaryweapon"). None if the record says nothing.
Value traitOf(std::string_view id, std::string_view field);
