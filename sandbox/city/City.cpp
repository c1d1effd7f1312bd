/*
 * Multiplies the Tarrow's maxspeed by 3 and its speedlosspercarry by 0.1, once SteeredTrial's own
 * onReady is done.
 */
#include "sandbox/city/City.h"
#include "systems/data/Data.h"

REGISTER(City, c) {}

void City::onReady() {
    Super::onReady();
    for (auto [key, factor] : {std::pair(".maxspeed", 3.0), {".speedlosspercarry", 0.1}}) {
        std::string property = "player1." + tarrowId + key;
        Data->apply(property, Data->real(property) * factor);
    }
}
