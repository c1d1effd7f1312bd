// Figures in the descriptions of upgrades that tell what they mean in play: "{after} hits instead of
// {before}". The figures follow from the balance, so they stay true when that changes.
#pragma once
#include <string>

struct Upgrade;

std::string inPlay(std::string text, const Upgrade& upgrade);
