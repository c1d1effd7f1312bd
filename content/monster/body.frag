#include "palette.glsl"
uniform float flash_rate;      // times a second
uniform float flash_magnitude; // 0 to 1
uniform float outline;

float beside(int x, int y) { return texture(picture, uv + vec2(x, y) / vec2(textureSize(picture, 0))).a; }

vec4 shade() {
    vec4 own = inPalette(sharp(picture, uv));
    float lit = flash_magnitude * (0.5 + 0.5 * sin(seconds * flash_rate * 6.2832));
    if (own.a > 0.5) return vec4(mix(own.rgb, vec3(1.0), lit), own.a) * tint;
    float near = max(max(beside(1, 0), beside(-1, 0)), max(beside(0, 1), beside(0, -1)));
    return outline > 0.5 && near > 0.5 ? vec4(1.0, 0.9, 0.7, 1.0) * tint : own * tint;
}
