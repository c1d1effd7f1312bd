// The darkness of the mine: rings around each lamp, with dithered steps. The mine's own lights remove it.
#pragma coarse
#include "dither.glsl"
// For each lamp: its offset from the middle of the view (x and y, as shares of the view's size), and its
// strength (z).
uniform vec4 target_center_offsets_and_strengths[9];
uniform float nmb_of_targets = 1.0;
uniform float vignette_alpha = 0.0, aspect_ratio = 1.0;
uniform float brightness_bias = 3.0; // the higher, the wider the faded part around the bright one
uniform float brightness_bands = 3.0;
uniform vec2 zoom = vec2(0.25); // pixels of the world for each unit of the view
uniform sampler2D light_cutouts;
uniform vec2 light_cutout_scale = vec2(0.0), light_cutout_offset = vec2(0.0);

const vec3 DARK = vec3(0.027, 0.02, 0.055);
const float WIDTH_OF_STRENGTH = 16.0; // pixels of the world for a strength of 1

vec4 shade() {
    // size of the whole view in pixels of the world
    vec2 view = vec2(aspect_ratio, 1.0) * place.y / uv.y * zoom;
    vec2 at = uv * view;
    float light = 0.0;
    for (int i = 0; i < int(nmb_of_targets); ++i) {
        vec4 hole = target_center_offsets_and_strengths[i];
        float bright = hole.z * WIDTH_OF_STRENGTH, away = distance(at, (0.5 + hole.xy) * view);
        light = max(light, 1.0 - (away - bright) / (bright * brightness_bias * 0.6));
    }
    vec2 lamp = light_cutout_offset + uv * light_cutout_scale;
    if (light_cutout_scale.x > 0.0) light = max(light, dot(texture(light_cutouts, lamp).rgb, vec3(0.333)));

    float dark = (1.0 - clamp(light, 0.0, 1.0)) * brightness_bands;
    dark = floor(dark + ditherAt(gl_FragCoord.xy)) / brightness_bands;
    return vec4(DARK, dark * vignette_alpha);
}
