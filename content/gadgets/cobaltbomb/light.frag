// Light that spreads from a point. It is drawn in whole pixels of the world and in a few dithered strengths.
uniform vec2 heart; // where the light begins, in the world
uniform float reach; // radius in pixels
uniform float core; // share of the radius that is fully white

const mat4 WEAVE = mat4(0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);

vec4 shade() {
    vec2 cell = floor(place);
    float far = length(cell + 0.5 - heart) / max(reach, 1.0);
    float lit = clamp((1.0 - far) / max(1.0 - core, 0.01), 0.0, 1.0);
    ivec2 thread = ivec2(mod(cell, 4.0));
    float woven = floor(lit * 4.0 + (WEAVE[thread.x][thread.y] + 0.5) / 16.0) / 4.0;
    return vec4(vec3(1.0), min(woven, 1.0)) * tint;
}
