// Logs twenty numbers of `stabilizedRandomInt`, which should stay near their mean.
#pragma once
#include "engine/scene/Node2D.h"

class WhileBug : public Node2D {
    NODE(WhileBug, Node2D)
public:
    void onReady() override;
};
