#include "stages/title/TitleStage.h"

REGISTER(TitleStage, c) {}
