// A property of a Tarrow that is raised for some time. Property and origin identify the buff.
#pragma once
#include <string>

struct TemporaryBuff {
    std::string property; // without the player's id: "tarrow.speedbuff"
    double amount = 0;
    double remainingDuration = 0; // seconds
    std::string origin;           // its cause, such as "mushroomcave"
};
