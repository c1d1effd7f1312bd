// The texture as it is. A view's keeps the glow that it has where it is clear.
void main() {
    vec4 c = pixelAsIs();
    result = isView ? c * vec4(max(tint.rgb, 0.0), 1.0) * clamp(tint.a, 0.0, 1.0) : finished(c * tint);
}
