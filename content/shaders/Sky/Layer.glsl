// What all layers of a body have in common: fading. Include it after Engine.glsl.

vec4 Faded(vec4 colour) {
#ifdef COLOR_POST_EFFECT_ON
    colour *= _FadeColor;
#endif
    colour.a *= _Opacity;
    return colour;
}
