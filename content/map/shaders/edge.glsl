// The ragged edge of the rock. Needs noise.glsl, and pixel_size from lit.glsl.
uniform sampler2D mask_map, mask_noise_factor_map;

// How far the edge of the rock is shifted here: soft rock breaks off in lumps, the hardest in straight lines.
vec2 lumpsAt(vec2 px) {
    float even = texture(mask_noise_factor_map, px / pixel_size).g;
    vec2 lumps = (noise2(px / 6.5) - 0.5) * 11.0 + (noise2(px / 2.3) - 0.5) * 3.0;
    return lumps * (1.0 - even);
}
// How open the place is, 0 to 1. Up to 0.5 there is rock.
float openAt(vec2 px, vec2 lumps) { return texture(mask_map, (px + lumps) / pixel_size).r; }
float openAt(vec2 px) { return openAt(px, lumpsAt(px)); }
