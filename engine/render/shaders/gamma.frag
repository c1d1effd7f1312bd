// Makes the finished picture brighter (gamma above 1) or darker. For a rectangle over everything else.
uniform float gamma = 1.0;
vec4 shade() { return vec4(pow(pixelBehind().rgb, vec3(1.0 / max(gamma, 0.01))), 1.0); }
