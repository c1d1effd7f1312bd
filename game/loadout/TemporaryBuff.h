// A value of one Tarrow that is raised for a while. Buffs are told apart by property and origin.
#pragma once
#include <string>

struct TemporaryBuff {
    std::string property; // behind the player's id: "tarrow.speedbuff"
    double amount = 0;
    double remainingDuration = 0; // seconds
    std::string origin;           // "mushroomcave"
};
