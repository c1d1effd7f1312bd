#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/network/PackedByteStream.h"

void Utils::encodeAnimatedSprite2dState(PackedByteStream& out, const AnimatedSprite& sprite) {
    out.encodeVar(sprite.animation());
    out.encodeBool(sprite.isPlaying());
    out.encodeBool(sprite.isVisible());
    out.encodeFloat(sprite.speed());
    out.encodeU32(sprite.shownFrame());
    out.encodeFloat(sprite.progress());
}
// Restores the state without the signals of the sprite: what they cause has already happened on the sender.
void Utils::decodeAnimatedSprite2dState(PackedByteStream& in, AnimatedSprite& sprite) {
    AnimatedSprite::State state = sprite.state();
    std::string animation = in.decodeVar().text();
    state.animation = animation;
    if (in.decodeBool()) state.playing = true;
    sprite.setVisible(in.decodeBool());
    state.speed = in.decodeFloat();
    state.frame = int(in.decodeU32());
    state.progress = in.decodeFloat();
    if (in.ok()) sprite.restore(state);
}
