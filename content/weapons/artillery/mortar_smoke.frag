// Smoke along a line, which begins with the oldest point. The tint's red and green are the seed, blue is how
// much has dissolved.
#include "palette.glsl"

float chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }
float cloud(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, fract(at));
    float above = mix(chance(cell), chance(cell + vec2(1, 0)), part.x);
    float below = mix(chance(cell + vec2(0, 1)), chance(cell + vec2(1, 1)), part.x);
    return mix(above, below, part.y);
}

vec4 shade() {
    float gone = tint.b, fromMiddle = abs(uv.y - 0.5) * 2.0;
    float torn = cloud(floor(place) / 4.0 + tint.rg * 90.0 + vec2(0, seconds * 2.0));
    float thick = 0.75 - fromMiddle * 0.7 + (torn - 0.5) * 0.9 - gone * 1.6 - (1.0 - uv.x) * 0.25;
    if (thick < 0.0) return vec4(0);
    float tone = 9.0 + floor(clamp(thick * 5.0, 0.0, 4.0));
    return vec4(inPalette(vec4(tone * 8.0 / 255.0, 0, 140.0 / 255.0, 1)).rgb, min(thick * 3.0, 0.7));
}
