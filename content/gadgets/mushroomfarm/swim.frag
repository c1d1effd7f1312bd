// Lets the picture behind it sway slowly, and shifts its colours a little.
uniform float intensity = 0.0;

vec4 shade() {
    float strength = min(intensity, 3.0);
    vec2 size = vec2(textureSize(behind, 0)), place = gl_FragCoord.xy / size;
    vec2 sway = vec2(sin(place.y * 9.0 + seconds * 0.9), cos(place.x * 11.0 + seconds * 0.7)) * 0.006 * strength;
    ivec2 at = ivec2(clamp(place + sway, 0.0, 1.0) * (size - 1.0));
    vec3 drift = sin(vec3(0.0, 2.1, 4.2) + seconds * 0.5 + place.y * 3.0);
    return vec4(texelFetch(behind, at, 0).rgb * (1.0 + 0.07 * strength * drift), 1.0);
}
