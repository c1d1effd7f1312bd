/*
 * Lets a delivered piece shrink for this shredder's team, nothing more.
 */
#include "content/kolv/kolv4/shredder/Shredder4.h"
#include "content/drop/Drop.h"

REGISTER(Shredder4, c) {}

void Shredder4::processDrop(Drop& drop) { drop.shrink(team()); }
