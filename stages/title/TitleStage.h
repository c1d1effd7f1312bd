// The main menu.
#pragma once
#include "stages/manager/Stage.h"

class TitleStage : public Stage {
    NODE(TitleStage, Stage)
};
