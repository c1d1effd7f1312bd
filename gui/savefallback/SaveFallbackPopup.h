// Tells that a damaged file was passed over and an older copy is in use. No key goes past it.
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
