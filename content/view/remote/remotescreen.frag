// An old screen in front of a player's view, with coarse rows and dark lines between them. When it is
// switched on, a bright bar rolls down once.
uniform float on_amount = 1.0; // how far the picture is open, from its middle line outward
uniform float lines = 0.0;
uniform float roll = 1.0; // position of the bar, 0 to 1
uniform float rows = 204.0;

vec4 shade() {
    float aside = abs(uv.y - 0.5) * 2.0;
    if (aside >= on_amount) return vec4(0.03, 0.04, 0.06, 1.0);
    float rim = smoothstep(on_amount - 0.05, on_amount, aside) * step(on_amount, 0.99);
    float moved = uv.y * rows + (1.0 - roll) * rows * 0.5;
    float gap = step(0.5, fract(moved)) * 0.32;
    float bar = smoothstep(0.12, 0.0, abs(uv.y - roll * 1.3 + 0.1)) * (1.0 - roll);
    vec2 corner = (uv - 0.5) * 2.0;
    float edge = smoothstep(0.75, 1.5, length(corner)) * 0.55;
    float dark = max(gap, edge) * lines, light = max(rim * 0.8, bar * 0.5 * lines);
    float covered = 1.0 - (1.0 - dark) * (1.0 - light);
    vec3 colour = mix(vec3(0.03, 0.05, 0.07), vec3(0.72, 0.86, 0.82), light / max(covered, 0.001));
    vec2 size = vec2(textureSize(behind, 0));
    float grain = max(lines * size.y / rows, 1.0);
    vec2 at = min((floor(gl_FragCoord.xy / grain) + 0.5) * grain, size - 1.0);
    return vec4(mix(texelFetch(behind, ivec2(at), 0).rgb, colour, covered), 1.0);
}
