// Bright colours brighten what lies below, dark ones darken it. Black and white below stay as they are.
vec4 shade() {
    vec4 own = pixel() * tint;
    vec3 below = pixelBehind().rgb;
    vec3 dark = 2.0 * below * own.rgb, light = 1.0 - 2.0 * (1.0 - below) * (1.0 - own.rgb);
    return vec4(mix(dark, light, step(0.5, below)), own.a);
}
