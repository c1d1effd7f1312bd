/*
 * Carries a change of a robot's behaviour from the peer that simulates it to the others. tell()
 * copies the robot's fields and writes them, heard() reads them back, and both rely on the field
 * list in keep(), so a field added there has to be filled in by tell() as well.
 */
#include "content/gadgets/drillbot/DrillbotSynchronizer.h"
#include "content/gadgets/drillbot/Drillbot.h"

void DrillbotSynchronizer::keep(SaveRecord& save) {
    save("step", step, Step::Dress)("direction", direction)("look", look);
    save("remainingHits", remainingHits)("remainingBuffedHits", remainingBuffedHits)("speed", speed);
}

// Returns early on a mere copy of the robot, which would otherwise announce changes of its own.
void DrillbotSynchronizer::tell(Drillbot& drillbot, Step step) {
    if (!drillbot.isSimulatedHere()) return;
    DrillbotSynchronizer told;
    told.step = step;
    told.direction = drillbot.direction;
    told.look = drillbot.look;
    told.remainingHits = drillbot.remainingHits;
    told.remainingBuffedHits = drillbot.remainingBuffedHits;
    told.speed = drillbot.speed;
    PackedByteStream out;
    told.writeTo(out);
    drillbot.dropEvent(out.data);
}

std::optional<DrillbotSynchronizer> DrillbotSynchronizer::heard(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    DrillbotSynchronizer told;
    // A failed read yields nothing at all, so that callers don't get a half-filled change.
    return told.readFrom(in) ? std::optional(told) : std::nullopt;
}
