// A helmet with a strong lamp. The player who wears it sees more of the mine.
#pragma once
#include "content/caves/FindCave.h"

class HelmetCave : public FindCave {
    NODE(HelmetCave, FindCave)
protected:
    void take(Tarrow& tarrow) override;
};
