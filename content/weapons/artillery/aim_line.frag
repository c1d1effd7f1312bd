// Dashes that move along a line.
uniform float way;

vec4 shade() {
    float dash = fract(uv.x * way / 9.0 - seconds * 1.6);
    return vec4(tint.rgb, dash < 0.6 ? tint.a : 0.0);
}
