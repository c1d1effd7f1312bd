// A ring that fades as it grows and ends at the ground.
#include "palette.glsl"
uniform float radius, floorHeight, strength;

vec4 shade() {
    float height = floorHeight + (uv.y - 0.5) * 2.0 * radius;
    vec4 c = inPalette(pixel());
    return vec4(c.rgb, height > 2.0 ? 0.0 : c.a * strength) * tint;
}
