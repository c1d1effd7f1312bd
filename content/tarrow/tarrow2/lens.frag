// Pixelates everything that is behind the lens.
uniform float grain;

vec4 shade() {
    ivec2 cell = ivec2(floor(gl_FragCoord.xy / grain) * grain + grain * 0.5);
    vec4 seen = texelFetch(behind, min(cell, textureSize(behind, 0) - 1), 0);
    return vec4(seen.rgb * 1.25 + 0.04, pixelAsIs().a) * tint;
}
