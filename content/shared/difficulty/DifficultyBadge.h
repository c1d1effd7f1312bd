// Up to three skulls; beyond three they begin anew in red.
#pragma once
#include "engine/ui/LineBox.h"

class DifficultyBadge : public RowBox {
    NODE(DifficultyBadge, RowBox)
public:
    void setStage(int level); // -2 to 3; any other changes nothing
};
