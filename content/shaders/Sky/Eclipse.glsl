// What another body lets through of the Sun at a place on the globe. Relative to this body, or the
// numbers are too large.
vec3 Eclipse(vec3 place) {
#ifdef SHADOW_1
    vec3 s = _Shadow1SP.xyz - _ShadowSRPos.xyz, axis = -_Shadow1SPNormal.xyz;
    vec3 apex = s - axis * _Shadow1SPDistance;
    vec3 point = mat3(ObjectToWorld) * place;
    float along = max(dot(point - apex, axis), 1e-6);
    float off = length(apex + (point - apex) * _Shadow1SPDistance / along - s);
    float umbra = _Shadow1ShadowSize - _Shadow1PenumbraSize;
    float t = off < umbra ? off * _Shadow1UmbraK : 0.5 + (off - umbra) * _Shadow1PenumbraK;
    return texture(_Shadow1Texture, vec2(0.5, clamp(t, 0.0, 1.0))).rgb;
#else
    return vec3(1);
#endif
}
