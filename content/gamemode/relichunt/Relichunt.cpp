#include "content/gamemode/relichunt/Relichunt.h"

REGISTER(Relichunt, c) {}
