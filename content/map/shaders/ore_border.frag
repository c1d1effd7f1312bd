// Ore that reaches over the corner of four cells; quarters without it are left out.
#include "palette.glsl"
uniform vec2 frame_coords;
uniform float hide_tl, hide_tr, hide_bl, hide_br;

vec4 shade() {
    vec2 sheet = vec2(textureSize(picture, 0)) / 24.0, inside = fract(uv * sheet);
    float hidden = inside.y < 0.5 ? (inside.x < 0.5 ? hide_tl : hide_tr) : (inside.x < 0.5 ? hide_bl : hide_br);
    vec4 c = inPalette(sharp(picture, uv)) * tint;
    return hidden > 0.5 ? vec4(0.0) : c;
}
