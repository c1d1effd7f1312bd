// The rock outside the mine. It starts in the colour of the land and soon gets dark.
#pragma coarse
#pragma opaque
#include "palette.glsl"
#include "content/map/shaders/noise.glsl"
uniform float grad_length; // pixels over which it gets dark
const float FADE_TOP = 72.0, DEEP_BRIGHTNESS = 0.3, LUMP_CONTRAST = 0.12;

vec4 shade() {
    vec2 px = floor(place);
    float deep = smoothstep(0.0, 1.0, (px.y - FADE_TOP) / grad_length);
    float lump = floor((0.65 * noise(px / 13.0) + 0.35 * noise(px / 4.5)) * 5.0) / 5.0;
    vec3 earth = inPalette(sharp(picture, uv)).rgb;
    return vec4(earth * mix(1.0, DEEP_BRIGHTNESS + LUMP_CONTRAST * (lump - 0.5), deep), 1.0) * tint;
}
