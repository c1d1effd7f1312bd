/*
 * Gives the player who takes the helmet a new zoom value, which only the server applies.
 */
#include "content/caves/helmetextensioncave/HelmetCave.h"
#include "content/tarrow/Tarrow.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(HelmetCave, c) {}

void HelmetCave::take(Tarrow& tarrow) {
    constexpr double ZOOM = 3.05;
    if (Network->isServer()) Data->apply(tarrow.playerId, ".tarrow.zoominmine", ZOOM);
}
