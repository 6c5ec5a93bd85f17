// A square that faces the camera, which stands in the origin, with the sky's north above.

// Pictures are so many times wider than their objects.
const float PictureWidth = 1.5;
const vec3 North = vec3(0, 0.917482, -0.397777);  // Of the celestial sphere

vec3 FacingCorner() {
    vec3 middle = ObjectToWorld[3].xyz, away = normalize(middle);
    vec3 right = normalize(cross(North, away)), up = cross(away, right);
    vec2 corner = (inUv - 0.5) * PictureWidth * length(ObjectToWorld[0].xyz);
    return (WorldToObject * vec4(middle + right * corner.x + up * corner.y, 1)).xyz;
}
