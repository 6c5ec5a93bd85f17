// Stars are squares that always face the screen. Include it after Engine.glsl.

#ifdef VERTEX
// Draws nothing when all corners stand there. Inside the picture on purpose: cutting off what lies
// outside takes far longer.
const vec4 Nowhere = vec4(0, 0, 0, 1);

// The size of a star as a share of that in our sky. Those near the Sun would burn into one white spot for
// whoever looks from far outside, which hides the Sun.
float SizeFrom(vec3 camera, vec3 position) {
    return pow(min(8.0 * length(position) / max(distance(position, camera), 1.0), 1.0), 0.8);
}

// `corner` runs from −1 to 1, the radius is in pixels. As far away as anything can be: no far plane
// cuts a star off.
vec4 StarCorner(vec3 position, vec2 corner, float radius) {
    vec4 centre = ObjectToClip(position);
    vec2 reach = radius * 2.0 * TargetSize.zw;
    if (centre.w <= 0.0 || any(greaterThan(abs(centre.xy), centre.w * (1.0 + reach))))
        return Nowhere;
    return vec4(centre.xy + corner * reach * centre.w, 0, centre.w);
}
#endif
