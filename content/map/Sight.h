// How far one sees into the rock from where it is open. A child of the map: once that changes, the whole mine
// is revealed anew.
#pragma once
#include "engine/scene/Node.h"

class Sight : public Node {
    NODE(Sight, Node)
public:
    void onReady() override;

private:
    void setDistance(int cells, int before);
};
