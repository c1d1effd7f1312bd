// Leads the players of a run to what lies hidden in its mine.
#pragma once
#include <string>

class Tarrow;

// To a cave ("bomb") or chamber ("RelicSwitchChamber"), with room dug beside it. A cave that the mine lacks
// is laid into it.
void leadTo(const std::string& what, Tarrow& tarrow);
void dropBeside(const std::string& type, Tarrow& tarrow);
