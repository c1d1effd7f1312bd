// The difficulty as up to three skulls. Higher levels start again with one red skull.
#pragma once
#include "engine/ui/LineBox.h"

class DifficultyBadge : public RowBox {
    NODE(DifficultyBadge, RowBox)
public:
    void setStage(int level); // -2 to 3; other values are ignored
};
