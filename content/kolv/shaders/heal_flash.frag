// A band of light that runs up the hull, t from 0 to 1.
#include "palette.glsl"
uniform float t;

vec4 shade() {
    vec4 c = inPalette(pixel());
    float band = 1.0 - smoothstep(0.0, 0.16, abs((1.0 - uv.y) - t * 1.3 + 0.15));
    return vec4(c.rgb, c.a * band * (1.0 - t * 0.6)) * tint;
}
