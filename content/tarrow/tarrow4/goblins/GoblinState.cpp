#include "content/tarrow/tarrow4/goblins/GoblinState.h"

void GoblinState::keep(SaveRecord& save) {
    save("UID", UID)("playerId", playerId)("is_squad_goblin", is_squad_goblin)("squad_id", squad_id);
    save("squad_timer", squad_timer)("state", state, MOVING_TO_CELLAR_RESOURCE);
    save("state_timer", state_timer)("phase", phase)("position", spot)("goal", goal);
    save("surface_type", surface, VINE_CENTER)("is_in_cellar", is_in_cellar)("facesLeft", facesLeft);
    save("climbsUp", climbsUp)("carried_resource_uid", carried_resource_uid);
    save("wander_progress", wander_progress)("wander_target_progress", wander_target_progress);
    save("nap_wander_timer", nap_wander_timer).forPeers(path);
}
