// A Tarrow's portrait in menus.
#pragma once
#include "engine/render/Sheet.h"
#include "engine/ui/Control.h"

class Tarrow;

class TarrowInUi : public Control {
    NODE(TarrowInUi, Control)
public:
    void set_tarrow(const Tarrow* tarrow);
    void set_sprite_frames(const Shared<Sheet>& frames);
};
