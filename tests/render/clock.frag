// Gets brighter by a tenth each second.
vec4 shade() { return vec4(vec3(seconds / 10.0), 1.0); }
