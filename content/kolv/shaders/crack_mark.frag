// The mask that shows cracks around a hit. The tint's red is the sharpness of its edge.
vec4 shade() { return vec4(1.0, 1.0, 1.0, tint.r > 0.0 ? pow(pixel().a, tint.r) : 0.0); }
