// Smooth noise between 0 and 1, one number a place.
float dice(vec2 at) { return fract(sin(dot(at, vec2(127.1, 311.7))) * 43758.5453); }
float noise(vec2 at) {
    vec2 cell = floor(at), share = smoothstep(0.0, 1.0, fract(at));
    float above = mix(dice(cell), dice(cell + vec2(1, 0)), share.x);
    float below = mix(dice(cell + vec2(0, 1)), dice(cell + vec2(1, 1)), share.x);
    return mix(above, below, share.y);
}
vec2 noise2(vec2 at) { return vec2(noise(at), noise(at + vec2(37.2, 17.9))); }
