// Red and green tell which pixel of the world it is; blue, whether the shader ran in its middle.
#pragma coarse
vec4 shade() {
    float away = distance(fract(place), vec2(0.5));
    return vec4(mod(floor(place), 16.0) / 15.0, away < 0.05 ? 1.0 : 0.0, 1.0);
}
