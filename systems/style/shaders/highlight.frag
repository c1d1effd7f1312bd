// Draws a pulsing outline, one pixel wide, around a thing that a player can use now.
#include "palette.glsl"
uniform vec2 cell = vec2(6.0, 2.0); // the outline's colour, as a cell of the palette

float beside(int x, int y) { return texture(picture, uv + vec2(x, y) / vec2(textureSize(picture, 0))).a; }

vec4 shade() {
    vec4 own = inPalette(sharp(picture, uv));
    if (own.a > 0.5) return own * tint;
    float near = max(max(beside(1, 0), beside(-1, 0)), max(beside(0, 1), beside(0, -1)));
    vec4 edge = inPalette(vec4(cell.x * 8.0 / 255.0, 0.0, cell.y * 20.0 / 255.0, 1.0));
    return edge * tint * step(0.5, near) * (0.75 + 0.25 * sin(seconds * 6.0));
}
