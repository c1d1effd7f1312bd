// The background of a cave. It is visible where the mine is open, in the light of its lamps.
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
#include "content/map/shaders/noise.glsl"
#include "content/map/shaders/edge.glsl"
uniform sampler2D biome_color_map;
uniform float in_mine = 0.0, ceiling = -1e6;

vec4 shade() {
    vec4 c = inPalette(pixel()) * tint;
    vec2 px = floor(place) + 0.5 - mine_corner;
    float open = step(0.5, openAt(px));
    float hold = 1.0 - step(0.5, openAt(vec2(px.x, ceiling - mine_corner.y - 10.0)));
    // Hides hanging rock where its ceiling is gone.
    open *= max(hold, smoothstep(6.0, 12.0, place.y - ceiling));
    vec3 biome = texture(biome_color_map, px / pixel_size).rgb; // colour of the rock around the cave
    vec3 seen = (c.rgb + biome * 0.55 * (1.0 - c.rgb)) * litAt(px + mine_corner);
    return vec4(mix(c.rgb, seen, in_mine), c.a * mix(1.0, open, in_mine));
}
