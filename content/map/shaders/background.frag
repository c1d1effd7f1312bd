// The background of the mine's open parts: the same rock, distant and dim.
#pragma coarse
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
#include "content/map/shaders/noise.glsl"
#include "content/map/shaders/layer.glsl"
uniform sampler2D mask_map, cave_map, bg_alpha_map;
uniform vec2 base_scale;

vec4 shade() {
    vec2 px = floor(uv * pixel_size) + 0.5, at = px / pixel_size;
    vec2 lumps = (noise2(px / 6.5) - 0.5) * 16.0;
    float open = texture(mask_map, (px + lumps) / pixel_size).r;
    vec4 rock = inPalette(sharp(picture, uv * 0.8));
    vec3 colour = rock.rgb * mix(vec3(1.0), hueAt(px), 0.7) * 0.4;
    // The light comes from the upper left, so rock there throws a shadow on the background.
    float near = texture(mask_map, (px + lumps * 0.6 - vec2(4.0, 6.0)) / pixel_size).r,
          far = texture(mask_map, (px + lumps - vec2(8.0, 12.0)) / pixel_size).r;
    colour *= 0.4 + 0.35 * smoothstep(0.3, 0.7, near) + 0.45 * smoothstep(0.3, 0.7, far);
    colour *= 1.0 + 0.3 * texture(cave_map, at).b; // paler around ore, finds and the mine's border
    // Draws nothing in caves, which have a background of their own.
    float there = smoothstep(0.02, 0.25, open) * (1.0 - texture(bg_alpha_map, at).a);
    return vec4(colour * brightness(texture(light_map, at).rgb), there) * tint;
}
