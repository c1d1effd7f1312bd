// A random number between 0 and 1 for each place. Places in the same square with sides of 1/8 get the same
// number. It uses whole numbers, which give the same result on all graphics cards.
float dice(vec2 at) {
    uvec2 eighth = uvec2(ivec2(floor(at * 8.0))) * uvec2(1597334673u, 3812015801u);
    return float((eighth.x ^ eighth.y) * 1597334673u >> 8) / 16777216.0;
}
// Smooth noise between 0 and 1.
float noise(vec2 at) {
    vec2 cell = floor(at), share = smoothstep(0.0, 1.0, fract(at));
    float above = mix(dice(cell), dice(cell + vec2(1, 0)), share.x);
    float below = mix(dice(cell + vec2(0, 1)), dice(cell + vec2(1, 1)), share.x);
    return mix(above, below, share.y);
}
vec2 noise2(vec2 at) { return vec2(noise(at), noise(at + vec2(37.2, 17.9))); }
