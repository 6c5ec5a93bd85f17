// Stars are squares that always face the screen. Include it after Engine.glsl.

#ifdef VERTEX
// `corner` runs from −1 to 1, the radius is in pixels. As far away as anything can be: no far plane
// cuts a star off.
vec4 StarCorner(vec3 position, vec2 corner, float radius) {
    vec4 centre = ObjectToClip(position);
    centre.xy += corner * radius * 2.0 * TargetSize.zw * centre.w;
    centre.z = 0.0;
    return centre;
}

const vec4 Nowhere = vec4(0, 0, -2, 1);
#endif
