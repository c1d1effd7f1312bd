#include "content/achievements/CountWatcher.h"
#include "content/gadgets/condenser/Condenser.h"

// Achievement: ten units of water are taken out of a condenser.
class CondenserWatcher : public CountWatcher {
    NODE(CondenserWatcher, CountWatcher)
    const std::string& teamId() const override { return as<Condenser>(parent())->teamId; }
    int value() const override { return as<Condenser>(parent())->resourceCount; }
    int counted(int before, int now) const override { return std::max(before - now, 0); }
};
REGISTER(CondenserWatcher, c) {}
