// A cable on the wall of the mine. The tint contains numbers: red is the direction across the cable in
// radians, green its length and blue its distance from the switch, both in units of 160 pixels. Light runs
// through the cable toward the relic, as bright as `activation_power`.
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
uniform sampler2D mask_map; // white where the mine is open
uniform float activation_power = 0.0;

const vec2 TOWARD_LIGHT = vec2(-0.6, -0.8);
const float PULSE_DISTANCE = 72.0, PULSE_SPEED = 46.0; // pixels; pixels a second

vec3 cell(int column, int row) { return texelFetch(palette, ivec2(column, row) * 10 + 5, 0).rgb; }

vec4 shade() {
    float open = texture(mask_map, (place - mine_corner) / pixel_size).r;
    float across = uv.y * 2.0 - 1.0;
    float facing = dot(vec2(cos(tint.r), sin(tint.r)) * across, TOWARD_LIGHT);
    vec3 hose = cell(facing > 0.35 ? 31 : facing > -0.35 ? 29 : 26, 5) * litAt(place);

    float way = (tint.b + uv.x * tint.g) * 160.0;
    float behind = fract((way - seconds * PULSE_SPEED) / PULSE_DISTANCE); // 1 at the head of a pulse
    float light = activation_power * (0.35 + 0.65 * behind * behind);
    vec3 lit = cell(light > 0.8 ? 7 : light > 0.55 ? 5 : 4, 4);
    vec3 colour = mix(hose, lit * (0.55 + light), abs(across) < 0.6 ? activation_power : activation_power * 0.45);
    return vec4(colour, step(0.5, open));
}
