// Draws the texture with the node's tint. In the picture of a view, transparent places may still glow: this
// light is kept.
void main() {
    vec4 c = pixelAsIs();
    result = isView ? c * vec4(max(tint.rgb, 0.0), 1.0) * clamp(tint.a, 0.0, 1.0) : finished(c * tint);
}
