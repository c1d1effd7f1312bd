/*
 * Hands the fields of a goblin's state to the record by name, so saves depend on these names; only
 * the path goes through `forPeers`, because a goblin's route is sent but not saved.
 */
#include "content/tarrow/tarrow4/goblins/GoblinState.h"

void GoblinState::keep(SaveRecord& save) {
    save("UID", UID)("playerId", playerId)("is_squad_goblin", isSquadGoblin)("squad_id", squadId);
    save("squad_timer", squadTimer)("state", state, MOVING_TO_CELLAR_RESOURCE);
    save("state_timer", stateTimer)("phase", phase)("position", spot)("goal", goal);
    save("surface_type", surface, VINE_CENTER)("is_in_cellar", isInCellar)("facesLeft", facesLeft);
    save("climbsUp", climbsUp)("carried_resource_uid", carriedResourceUid);
    save("wander_progress", wanderProgress)("wander_target_progress", wanderTargetProgress);
    save("nap_wander_timer", napWanderTimer).forPeers(path);
}
