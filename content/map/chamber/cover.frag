// Darkens the rock that covers a chamber: the darker the tint, the more.
#include "content/map/shaders/lit.glsl"
uniform sampler2D rock_falloff_map;

vec4 shade() {
    vec2 near = texture(rock_falloff_map, (floor(place) + 0.5 - mine_corner) / pixel_size).rg;
    float shown = smoothstep(0.12, 0.75, max(near.r, near.g));
    return vec4(0.02, 0.01, 0.04, (1.0 - tint.r) * 0.7 * shown);
}
