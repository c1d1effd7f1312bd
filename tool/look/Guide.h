// Leads players to things that are hidden in the mine.
#pragma once
#include <string>

class Tarrow;

// Digs a room beside a cave ("bomb") or chamber ("RelicSwitchChamber"), and moves the Tarrow there. If the
// mine doesn't have this cave, it is added.
void leadTo(const std::string& what, Tarrow& tarrow);
void dropBeside(const std::string& type, Tarrow& tarrow);
