// For a rectangle above all else: the finished picture, brighter above 1 and darker below.
uniform float gamma = 1.0;
vec4 shade() { return vec4(pow(pixelBehind().rgb, vec3(1.0 / max(gamma, 0.01))), 1.0); }
