// A lamp's light on the picture of the mine: bright in its middle, then softer from ring to ring. The rings
// are dithered, like the tones of the pictures.
#include "dither.glsl"
const float RINGS = 7.0;

vec4 shade() {
    // uv: offset from the lamp; its length is 1 at the reach
    float light = tint.a * (1.0 - smoothstep(0.1, 1.0, length(uv)));
    return vec4(tint.rgb, floor(light * RINGS + ditherAt(place)) / RINGS);
}
