// What all layers of a body have in common: fading, soft edges. Include it after Engine.glsl.

vec4 Faded(vec4 colour) {
#ifdef COLOR_POST_EFFECT_ON
    colour *= _FadeColor;
#endif
    colour.a *= _Opacity;
    return colour;
}

#ifdef FRAGMENT
// Of a globe of radius 1, in pixels.
float DiscRadius() {
    mat4 m = engine_ObjectToClip;
    return length(vec3(m[0][1], m[1][1], m[2][1])) * gl_FragCoord.w * 0.5 * TargetSize.y;
}

// How much of its pixel a globe covers at the edge of its disc. Not from differences between pixels:
// there the mesh's last triangles are narrower than one.
float DiscCover(vec3 normal, vec3 towardsCamera, float size) {
    float facing = max(dot(normalize(normal), normalize(towardsCamera)), 0.0);
    return min(0.5 * facing * facing * DiscRadius() * size, 1.0);
}

float DiscCover(vec3 normal, vec3 towardsCamera) {
    return DiscCover(normal, towardsCamera, 1.0);
}
#endif
