// Shows how a picture mixes with those below it.
#pragma once
#include "tool/shared/Tool.h"

class BlendModeSandbox : public Tool {
    NODE(BlendModeSandbox, Tool)
public:
    enum BlendMode { NORMAL, OVERLAY, COLORDODGE };
    void choose(BlendMode mode);
    void onBuilt() override;
    void onReady() override;
};
