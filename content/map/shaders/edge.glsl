// Where the rock ends. Needs noise.glsl, and pixel_size of lit.glsl.
uniform sampler2D mask_map, mask_noise_factor_map;

// How open the place is, 0 to 1: rock stands up to 0.5. Soft rock breaks off in lumps, the hardest along
// straight edges.
float openAt(vec2 px) {
    float even = texture(mask_noise_factor_map, px / pixel_size).g;
    vec2 lumps = (noise2(px / 6.5) - 0.5) * 11.0 + (noise2(px / 2.3) - 0.5) * 3.0;
    return texture(mask_map, (px + lumps * (1.0 - even)) / pixel_size).r;
}
