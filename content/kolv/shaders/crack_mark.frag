// How far the cracks are seen around a hit. Red says how sharp its edge is.
vec4 shade() { return vec4(1.0, 1.0, 1.0, tint.r > 0.0 ? pow(pixel().a, tint.r) : 0.0); }
