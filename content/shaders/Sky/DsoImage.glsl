/*{ "queue": 1002,
  "properties": {
     "mvp1": "matrix",
     "_MainTex": "texture black",
     "_AlphaTex": "texture black",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "oneMinusSrcAlpha", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The picture of a cluster or nebula. It always faces the camera, which stands in the origin, and
// has the sky's north above: so its stars lie over the real ones. "_MainTex" is the light that it
// sends, "_AlphaTex" how much of what is behind it hides.

VARYING vec2 place;

#ifdef VERTEX
// Pictures are so many times wider than their objects.
const float PictureWidth = 1.5;
const vec3 North = vec3(0, 0.917482, -0.397777);  // Of the celestial sphere

void main() {
    vec3 middle = ObjectToWorld[3].xyz, away = normalize(middle);
    vec3 right = normalize(cross(North, away)), up = cross(away, right);
    vec2 corner = (inUv - 0.5) * PictureWidth * length(ObjectToWorld[0].xyz);
    vec3 position = middle + right * corner.x + up * corner.y;
    place = inUv;
    gl_Position = ObjectToClip((WorldToObject * vec4(position, 1)).xyz);
}
#else
void main() {
    vec3 light = texture(_MainTex, place).rgb * _Color.rgb;
    outColor = vec4(light, texture(_AlphaTex, place).r) * _Color.a;
}
#endif
