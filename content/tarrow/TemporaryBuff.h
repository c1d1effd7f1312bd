// A value of one Tarrow that is raised for a while.
#pragma once
#include <string>

struct TemporaryBuff {
    std::string property; // behind the player's id
    double amount = 0;
    double remainingDuration = 0; // seconds
    std::string origin;
};
