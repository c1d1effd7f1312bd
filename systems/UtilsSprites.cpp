#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/network/PackedByteStream.h"

void Utils::encode_animated_sprite2d_state(PackedByteStream& out, const AnimatedSprite& sprite) {
    out.encode_var(sprite.animation());
    out.encode_bool(sprite.isPlaying());
    out.encode_bool(sprite.isVisible());
    out.encode_float(sprite.speed());
    out.encode_u32(sprite.shownFrame());
    out.encode_float(sprite.progress());
}
// Sends no signals: the effects of this frame already happened on the peer that sent the state.
void Utils::decode_animated_sprite2d_state(PackedByteStream& in, AnimatedSprite& sprite) {
    AnimatedSprite::State state = sprite.state();
    std::string animation = in.decode_var().text();
    state.animation = animation;
    if (in.decode_bool()) state.playing = true;
    sprite.setVisible(in.decode_bool());
    state.speed = in.decode_float();
    state.frame = int(in.decode_u32());
    state.progress = in.decode_float();
    if (in.ok()) sprite.restore(state);
}
