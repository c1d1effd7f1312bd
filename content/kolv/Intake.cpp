/*
 * Takes at most one drop from each trigger that enters. The order of `types` decides which, and
 * `caught` runs after the drop has been sent on its way.
 */
#include "content/kolv/Intake.h"
#include "content/drop/Drop.h"
#include "content/drop/DropEnterTrigger.h"
#include "content/kolv/Kolv.h"

REGISTER(Intake, c) {}

const std::string& Intake::team() const { return ancestor<Kolv>()->teamId; }

void Intake::take(Area* area) {
    auto trigger = as<DropEnterTrigger>(area);
    if (!trigger) return;
    for (auto type : types)
        if (Drop* drop = trigger->getDeliverableDrop(type)) {
            drop->floatToDropTarget(this);
            return caught(*drop);
        }
}
