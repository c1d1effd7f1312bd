// What lies behind the open parts of the mine: the same rock, far off and dim.
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
#include "content/map/shaders/noise.glsl"
uniform sampler2D mask_map, cave_map, bg_alpha_map, biome_color_map;
uniform vec2 base_scale;

vec4 shade() {
    vec2 px = floor(uv * pixel_size) + 0.5, at = px / pixel_size;
    vec2 lumps = (noise2(px / 6.5) - 0.5) * 16.0;
    float open = texture(mask_map, (px + lumps) / pixel_size).r;
    vec4 rock = inPalette(sharp(picture, uv * 0.8));
    vec3 biome = texture(biome_color_map, at).rgb;
    vec3 colour = rock.rgb * 0.16 + biome * 0.22;
    colour *= 0.75 + 0.5 * open; // darker toward its walls
    colour *= 1.0 + 0.3 * texture(cave_map, at).b; // and paler around ore and finds
    float there = smoothstep(0.02, 0.25, open) * (1.0 - texture(bg_alpha_map, at).a); // caves go deeper
    return vec4(colour * brightness(texture(light_map, at).rgb), there) * tint;
}
