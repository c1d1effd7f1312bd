#include "palette.glsl"
uniform float greyness = 1.0;
vec4 shade() {
    vec4 c = inPalette(pixel());
    float grey = dot(c.rgb, vec3(0.299, 0.587, 0.114));
    return vec4(mix(c.rgb, vec3(grey), greyness), c.a) * tint;
}
