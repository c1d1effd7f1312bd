// Sounds that Audio loads when the program starts, so that none is late when it is first played.
#pragma once
#include <string_view>

// A plain list of sound names, without folder or file ending, built at compile time and shared by
// the source files that include it. Its length comes from the entries, so a new name needs no
// count to be changed here. Put a comma after each one: the language joins neighbouring texts
// without a comma, so "gui_tab" "gui_slider" would become the single name gui_tabgui_slider and
// still compile. Nothing here checks for duplicates or misspelt names. Names with numbers come in
// families: tarrow1 to tarrow4 have a relic and a gadget stinger each, kolv1 to kolv5 have four
// station sounds each.
inline constexpr std::string_view SOUND_TABLE[] = {
    // ---- menus ----
    "gui_select", "gui_select_upgrade", "gui_hover", "gui_back", "gui_confirm", "gui_cancel", "gui_toggle",
    "gui_err", "gui_move", "gui_apply", "gui_tutorial_in", "gui_cheats", "gui_title_credits",
    "gui_title_continue", "gui_title_newgame", "gui_title_newgame_splitscreen", "gui_title_options",
    "gui_unlock_upgrade", "gui_start_game", "gui_pause_start", "gui_pause_stop", "gui_quit_ask",
    "gui_quit_confirm", "gui_quit_toggle", "gui_tab", "gui_slider", "gui_loadout_startrun",

    // ---- the upgrade tree ----
    "upgrade", "tech_locked", "tech_hover", "tech_maxed", "open_upgrades", "close_upgrades",

    // ---- a chamber opens: a tune for each Tarrow ----
    "stinger_relic_chamber_excavated_tarrow1", "stinger_gadget_chamber_excavated_tarrow1",
    "stinger_relic_chamber_excavated_tarrow2", "stinger_gadget_chamber_excavated_tarrow2",
    "stinger_relic_chamber_excavated_tarrow3", "stinger_gadget_chamber_excavated_tarrow3",
    "stinger_relic_chamber_excavated_tarrow4", "stinger_gadget_chamber_excavated_tarrow4",

    // ---- the stations of each Kolv ----
    "enter_station_kolv1", "enter_station_kolv2", "enter_station_kolv3", "enter_station_kolv4",
    "enter_station_kolv5", "exit_station_kolv1", "exit_station_kolv2", "exit_station_kolv3",
    "exit_station_kolv4", "exit_station_kolv5", "charge_on_kolv1", "charge_on_kolv2", "charge_on_kolv3",
    "charge_on_kolv4", "charge_on_kolv5", "charge_off_kolv1", "charge_off_kolv2", "charge_off_kolv3",
    "charge_off_kolv4", "charge_off_kolv5",

    // ---- the hall ----
    "loadout_tarrow1", "loadout_tarrow2", "loadout_tarrow3", "loadout_tarrow4", "loadout_kolv1",
    "loadout_kolv2", "loadout_kolv3", "loadout_kolv4", "loadout_orchard", "loadout_shield",
    "loadout_repellent", "loadout_prestige", "loadout_relichunt", "loadout_assignments", "loadout_versus",
    "loadout_droneyard", "loadout_pet", "loadout_skin", "loadout_modebasic", "loadout_modecobolt",
    "loadout_modecountdown", "loadout_modeminer", "loadout_assignment_on", "loadout_cannot_start",
    "loadout_tarrow_join", "loadout_tarrow_leave", "loadout_team_open", "loadout_team_close",
    "loadout_modifier_selected", "loadout_modifier_deselected", "loadout_versus_condition_iron",
    "loadout_versus_condition_lastteam",

    // ---- events of a run ----
    "alarm", "alarm_goes_on", "wavestart", "wavedread", "gadgetinsert", "cobaltscavenge", "appleupgrade1",
    "appleupgrade2", "appleupgrade3", "lose", "unlock_event", "guild_reward_unlocked"};
