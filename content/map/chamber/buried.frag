// A chamber's pictures: visible where the mine is open, and completely once the chamber is dug out.
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
uniform sampler2D mask_map;
uniform float buried = 1.0;

vec4 shade() {
    vec4 c = inPalette(pixel()) * tint;
    float open = texture(mask_map, (floor(place) + 0.5 - mine_corner) / pixel_size).r;
    return vec4(c.rgb, c.a * max(step(0.5, open), 1.0 - buried));
}
