#include "game/RunStage.h"
#include "content/tarrow/Tarrow.h"

REGISTER(RunStage, c) {}

void RunStage::addTarrow(Tarrow* tarrow) { add(tarrow); }
