// Light that spreads from a point. It is drawn in whole pixels of the world and in a few dithered strengths.
#include "dither.glsl"
uniform vec2 heart; // where the light begins, in the world
uniform float reach; // radius in pixels
uniform float core; // share of the radius that is fully white

vec4 shade() {
    vec2 cell = floor(place);
    float far = length(cell + 0.5 - heart) / max(reach, 1.0);
    float lit = clamp((1.0 - far) / max(1.0 - core, 0.01), 0.0, 1.0);
    float woven = floor(lit * 4.0 + ditherAt(cell)) / 4.0;
    return vec4(vec3(1.0), min(woven, 1.0)) * tint;
}
