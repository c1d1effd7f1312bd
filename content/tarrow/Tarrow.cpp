#include "content/tarrow/Tarrow.h"

REGISTER(Tarrow, c) {}
