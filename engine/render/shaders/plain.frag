// Draws the texture unchanged. That of a view may glow where it is transparent, and keeps this glow.
void main() {
    vec4 c = pixelAsIs();
    result = isView ? c * vec4(max(tint.rgb, 0.0), 1.0) * clamp(tint.a, 0.0, 1.0) : finished(c * tint);
}
