// Draws the texture with the node's tint. The texture of a view may add light where it is transparent; this
// light is kept.
void main() {
    vec4 c = pixelAsIs();
    result = isView ? c * vec4(max(tint.rgb, 0.0), 1.0) * clamp(tint.a, 0.0, 1.0) : finished(c * tint);
}
