// Ice that grows over a view from its edges: plates with bright rims, clear where they are thin.
uniform float strength = 0.0; // how far the ice has grown: 0 none, 1 to the middle of the view

const float PIXEL = 4.0, PLATE = 9.0;

vec2 grain(vec2 cell) {
    return fract(sin(vec2(dot(cell, vec2(12.9898, 78.233)), dot(cell, vec2(39.346, 11.135)))) * 43758.5453);
}

vec4 shade() {
    vec2 at = floor(place / PIXEL), cells = place / uv / PIXEL; // `cells` is the size of the whole view
    vec2 heart = vec2(0.0);
    float nearest = 1e6, next = 1e6;
    for (int i = 0; i < 9; ++i) {
        vec2 cell = floor(at / PLATE) + vec2(i % 3 - 1, i / 3 - 1), seed = (cell + grain(cell)) * PLATE;
        float far = distance(at, seed);
        if (far < nearest) next = nearest, nearest = far, heart = seed;
        else next = min(next, far);
    }
    // where the plate lies in the view: 0 at the edge, 1 in the middle
    vec2 aside = min(heart, cells - heart) / cells * 2.0;
    float grown = strength * (0.7 + 0.5 * grain(heart).x) - min(aside.x * 1.3, aside.y);
    if (grown <= 0.0) return vec4(0.0);
    float rim = next - nearest < 1.2 ? 0.25 : 0.0, thick = floor(min(grown * 2.5, 1.0) * 4.0 + 1.0) / 5.0;
    vec3 colour = mix(vec3(0.56, 0.76, 0.88), vec3(0.92, 0.98, 1.0), 0.6 * grain(heart).y + rim);
    return vec4(colour, thick * 0.6 + rim);
}
