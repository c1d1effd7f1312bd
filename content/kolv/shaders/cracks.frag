// The cracks of the whole hull, where the mask uncovers them. A Kolv with little health shows them
// everywhere.
#include "palette.glsl"
uniform sampler2D mask;
uniform float damage;

vec4 shade() {
    vec4 c = inPalette(pixel());
    float shown = max(texture(mask, uv).a, smoothstep(0.35, 0.95, damage));
    return vec4(c.rgb, c.a * shown) * tint;
}
