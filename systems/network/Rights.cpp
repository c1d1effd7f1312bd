#include "systems/network/Rights.h"
#include "systems/Utils.h"
#include "systems/network/Network.h"

bool limits::isSendersPlayer(const Limit&, const Object&, const Value& player) {
    return Network->senderControls(player.isText() ? player.text()
                                                   : Utils::decode_player_id(int(player.whole())));
}
