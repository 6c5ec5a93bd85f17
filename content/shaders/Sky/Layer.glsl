// What all layers of a body have in common: fading, soft edges. Include it after Engine.glsl.

vec4 Faded(vec4 colour) {
#ifdef COLOR_POST_EFFECT_ON
    colour *= _FadeColor;
#endif
    colour.a *= _Opacity;
    return colour;
}

#ifdef FRAGMENT
// How much of its pixel a globe covers at the edge of its disc.
float DiscCover(vec3 normal, vec3 towardsCamera) {
    float facing = dot(normalize(normal), normalize(towardsCamera));
    float inside = facing * abs(facing);  // Grows evenly from the edge on
    return clamp(inside / max(fwidth(inside), 1e-6), 0.0, 1.0);
}
#endif
