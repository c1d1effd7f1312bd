// A glow along the edges of a player's part of the screen, in that player's colour.
uniform sampler2D palette;
uniform float i_r; // the column of the palette where the player's colours begin, as a share of its width
uniform float blend_left = 0.0, blend_top = 0.0, blend_right = 0.0, blend_bottom = 0.0;
vec4 shade() {
    ivec2 cell = ivec2(int(i_r * 32.0) + 3, 2);
    vec4 edges = vec4(1.0 - uv.x, 1.0 - uv.y, uv.x, uv.y) * vec4(blend_left, blend_top, blend_right, blend_bottom);
    float glow = max(max(edges.x, edges.y), max(edges.z, edges.w));
    return vec4(texelFetch(palette, cell * 10 + 5, 0).rgb, glow * glow * 4.0);
}
