// Lightning that runs around a middle: veins along rays, brightest at the rim, in the tones of its colour
// ramp.
#include "palette.glsl"
uniform float lived; // age of the lightning in seconds
uniform float extra_power; // 1 is normal
uniform float rim; // radius of the brightest ring: 0 is the middle, 1 the edge
uniform float wide; // width of the brightest ring
uniform float fill; // brightness in the middle
uniform float effect_repeat; // number of rays
uniform float noise_scale; // number of veins from the middle to the edge
uniform float pulse_intensity; // strength of the pulsing

float dice(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
float hills(vec2 p) { // noise that repeats after a full circle
    vec2 cell = floor(p), within = fract(p);
    within *= within * (3.0 - 2.0 * within);
    float here = mod(cell.x, effect_repeat), next = mod(cell.x + 1.0, effect_repeat);
    return mix(mix(dice(vec2(here, cell.y)), dice(vec2(next, cell.y)), within.x),
               mix(dice(vec2(here, cell.y + 1.0)), dice(vec2(next, cell.y + 1.0)), within.x), within.y);
}

vec4 shade() {
    vec2 p = uv * 2.0 - 1.0;
    float far = length(p) * (1.0 + pulse_intensity * sin(lived * 9.0)), turn = atan(p.y, p.x) / 6.2831853 + 0.5;
    if (far > 1.0) return vec4(0);
    float hill = hills(vec2(turn * effect_repeat, far * noise_scale - lived * 2.5));
    float vein = pow(1.0 - abs(hill * 2.0 - 1.0), 3.0);
    float band = exp(-pow((far - rim) / wide, 2.0));
    float light = extra_power * (band * (0.35 + 0.75 * vein) + fill * (0.4 + 0.8 * vein) * (1.0 - 0.5 * far));
    float tone = floor(clamp(light, 0.0, 1.0) * 7.0 + 0.5);
    if (tone < 1.0) return vec4(0);
    vec3 colour = inPalette(vec4((8.0 + tone) * 8.0 / 255.0, 0, 0, 1)).rgb;
    return vec4(colour + max(light - 1.0, 0.0), 0.08 + 0.62 * light) * tint;
}
