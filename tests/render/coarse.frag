// Red and green tell the place of the pixel in the world. Blue is 1 if the shader runs in the middle of the
// pixel, and if patterns of four pixels on the screen begin where those in the world do.
#pragma coarse
vec4 shade() {
    vec2 pixel = floor(place);
    bool fits = distance(place, pixel + 0.5) < 0.05 && mod(pixel, 4.0) == mod(floor(gl_FragCoord.xy), 4.0);
    return vec4(mod(pixel, 16.0) / 15.0, fits ? 1.0 : 0.0, 1.0);
}
