// The ring of a blast, which fades as it grows.
#include "palette.glsl"
uniform float multiplier;

vec4 shade() {
    vec4 c = inPalette(pixel());
    return vec4(c.rgb, c.a * multiplier) * tint;
}
