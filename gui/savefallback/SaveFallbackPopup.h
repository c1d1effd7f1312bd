// Tells that a damaged file was passed over and an older copy is in use.
#pragma once
#include "engine/ui/Container.h"

class SaveFallbackPopup : public CentreBox {
    NODE(SaveFallbackPopup, CentreBox)
public:
    void onBuilt() override;
    void onReady() override;
};
