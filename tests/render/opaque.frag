#pragma opaque
vec4 shade() { return tint; }
