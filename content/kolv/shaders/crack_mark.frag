// The mask that shows cracks around a hit. The red of the tint says how sharp the mask's edge is.
vec4 shade() { return vec4(1.0, 1.0, 1.0, tint.r > 0.0 ? pow(pixel().a, tint.r) : 0.0); }
