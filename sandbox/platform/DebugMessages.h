// Shows the last few debug messages over everything else, for machines without a console.
//   messages = add(makeScene<DebugMessages>("sandbox/platform/DebugMessages"));
//   messages->msg("overlay opened");
#pragma once
#include "engine/render/Layer.h"

class DebugMessages : public Layer {
    NODE(DebugMessages, Layer)
public:
    void msg(const std::string& text);

private:
    std::vector<std::string> messages;
};
