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
#include "Sky/Facing.glsl"
void main() {
    place = inUv;
    gl_Position = ObjectToClip(FacingCorner());
}
#else
void main() {
    vec3 light = texture(_MainTex, place).rgb * _Color.rgb;
    outColor = vec4(light, texture(_AlphaTex, place).r) * _Color.a;
}
#endif
