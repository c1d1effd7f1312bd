// Who falls while its player is busy with something else, but knows how to hold on.
#pragma once

struct HangsOn {
    virtual ~HangsOn() = default;
    virtual void autoHookHang() = 0; // on the peer that plays it, before the keys go elsewhere
};
