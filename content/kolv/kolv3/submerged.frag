// A player under water: bluer, with faint stripes of light that move.
#include "palette.glsl"
uniform float water_strength;

vec4 shade() {
    vec4 c = inPalette(pixel());
    vec3 water = inPalette(vec4(96.0 / 255.0, 0, 60.0 / 255.0, 1)).rgb;
    float light = 0.9 + 0.1 * sin(place.y * 0.9 + seconds * 4.0);
    return vec4(mix(c.rgb, water * (0.4 + c.g), water_strength * 0.45) * mix(1.0, light, water_strength), c.a) * tint;
}
