/*
 * Registers the stage class, whose default behaviour is in the header.
 */
#include "game/RunStage.h"

REGISTER(RunStage, c) {}
