// The rock of the mine. It is visible near open cells, with ragged edges and cracks. The rest is dark, except
// for a hint of stone near lamps.
#pragma coarse
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"
#include "content/map/shaders/noise.glsl"
#include "content/map/shaders/edge.glsl"
#include "content/map/shaders/layer.glsl"
uniform sampler2D damage_map, rock_falloff_map, crack_impact;
uniform vec2 base_scale;
const float CELL_SIZE = 24.0; // pixels
const float DARKER_PER_HARDNESS = 0.06;
const float ROCK_ROW = 10.0, FIRST_ROCK_COLUMN = 16.0; // the palette's colours for ROCK, see art/Material.h
const float BURIED_BRIGHTNESS = 0.47; // rock that hasn't been uncovered
const float ORE_ROCK_BRIGHTNESS = 0.42; // rock around ore is darker, which makes the ore visible from afar

// How solid the rock is: 1 in the mine, fading to 0 in the earth around it.
float solidAt(vec2 px) {
    vec2 inside = min(px, pixel_size - px);
    return smoothstep(0.0, 48.0, min(inside.x, inside.y));
}

// Whether the cell contains visible ore, which lies in dark rock. Such cells are visible like open ones, but
// haven't been dug out.
bool holdsOre(vec2 px) {
    ivec2 cell = ivec2(px / CELL_SIZE);
    return texelFetch(rock_falloff_map, cell, 0).r > 0.5 &&
           texture(mask_map, (vec2(cell) + 0.5) * CELL_SIZE / pixel_size).r < 0.5;
}
float seamAt(vec2 px) {
    vec2 stray = (noise2(px / 5.0) - 0.5) * 10.0;
    return holdsOre(px + stray) ? ORE_ROCK_BRIGHTNESS : 1.0;
}

// The rock around the mine can't be dug. Where players have uncovered it, it is slate in flat layers.
bool isSlate(vec2 px) {
    vec2 stray = (noise2(px / 5.0) - 0.5) * 8.0;
    return texelFetch(mask_noise_factor_map, ivec2((px + stray) / CELL_SIZE), 0).r > 0.5;
}
vec4 slateAt(vec2 px) {
    float layer = px.y / 7.0 + 2.5 * noise(px / vec2(40.0, 23.0));
    // The layers of slate differ a little in their tone. There is a dark gap below each one.
    float tone = fract(layer) > 0.8 ? 1.0 : 4.0 + floor(2.0 * dice(vec2(floor(layer))));
    return inPalette(vec4((FIRST_ROCK_COLUMN + tone) * 8.0, 0.0, ROCK_ROW * 20.0, 255.0) / 255.0);
}

// Distance to the nearest crack between lumps of rock: 0 on the crack itself.
float crackAt(vec2 px) {
    vec2 at = px / 7.0, cell = floor(at);
    float first = 9.0, second = 9.0;
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
            vec2 other = cell + vec2(x, y);
            float far = distance(at, other + vec2(dice(other), dice(other + 9.7)));
            second = min(second, max(first, far));
            first = min(first, far);
        }
    return second - first;
}

vec4 shade() {
    vec2 px = floor(uv * pixel_size) + 0.5, at = px / pixel_size;
    vec2 lumps = lumpsAt(px);
    float open = openAt(px, lumps);
    if (open > 0.5) return vec4(0.0);

    vec2 near = texture(rock_falloff_map, at).rg;
    float shown = smoothstep(0.12, 0.75, max(near.r, near.g));
    vec4 rock = inPalette(sharp(picture, uv));
    if (shown > 0.0 && isSlate(px)) rock = mix(rock, slateAt(px), shown);
    rock.rgb *= mix(vec3(1.0), hueAt(px) * 1.15, 0.55);
    rock.rgb *= 1.0 - DARKER_PER_HARDNESS * min(texture(mask_noise_factor_map, at).g * 10.0, 5.0);

    // The light comes from the upper left: edges that face it are bright, the others dark.
    float edge = openAt(px + vec2(-1.5, -2.0), lumps) - openAt(px + vec2(1.5, 2.0), lumps);
    float rim = smoothstep(0.1, 0.5, open);
    rock.rgb *= 1.0 + rim * 0.7 + 0.55 * edge;
    rock.rgb *= seamAt(px);

    vec4 damage = texture(damage_map, at);
    float hurt = max(damage.b, max(damage.r, damage.g) * 0.8);
    vec3 flash = texture(crack_impact, at).rgb;
    if (hurt > 0.01 || flash != vec3(0.0)) {
        float crack = crackAt(px);
        if (crack < hurt * 0.2) rock.rgb *= 0.25;
        else if (crack < hurt * 0.32) rock.rgb *= 1.35;
        rock.rgb += flash * step(crack, 0.16) * 0.8;
    }

    vec3 light = texture(light_map, at).rgb;
    float lamp = max(light.r, max(light.g, light.b));
    float folds = noise(px / 57.0 + noise2(px / 31.0)); // folds in the dark rock
    float buried = BURIED_BRIGHTNESS * (0.45 + 1.1 * folds) * (1.0 + 2.0 * lamp);
    rock.rgb *= mix(buried, 1.0, shown) * brightness(light);
    return vec4(rock.rgb, max(shown, solidAt(px))) * tint;
}
