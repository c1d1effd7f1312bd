// Tells the player that a file with the progress was damaged, and that an older copy is used. It takes all
// keys until it is closed.
#pragma once
#include "engine/ui/Container.h"

class SaveFallbackPopup : public CentreBox {
    NODE(SaveFallbackPopup, CentreBox)
public:
    Signal<> closed;
    void onReady() override;

private:
    void close();
};
