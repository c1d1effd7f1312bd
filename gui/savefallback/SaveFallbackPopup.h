// Tells the player that a save was damaged and an older one is used. It takes all keys until closed.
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
