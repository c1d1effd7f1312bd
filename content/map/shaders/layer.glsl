// The hue of each layer of the mine. Layers meet along ragged, dithered edges. Needs noise.glsl, and
// pixel_size from lit.glsl.
uniform sampler2D biome_color_map;

vec3 hueAt(vec2 px) {
    vec2 stray = (noise2(px / 9.0) - 0.5) * 24.0 + (vec2(dice(px), dice(px + 5.3)) - 0.5) * 8.0;
    vec3 own = texture(biome_color_map, px / pixel_size).rgb,
         layer = texture(biome_color_map, (px + stray) / pixel_size).rgb;
    if (layer == vec3(0.0)) layer = own; // outside the mine
    return layer / max(max(layer.r, max(layer.g, layer.b)), 0.05);
}
