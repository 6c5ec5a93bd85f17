/*{ "queue": 1003,
  "properties": {
     "mvp1": "matrix",
     "_MainTex": "texture black",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "oneMinusSrcAlpha", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// What a camera sees of a nebula's slices, in place of its picture and as bright as that.

VARYING vec2 place;

#ifdef VERTEX
#include "Sky/Facing.glsl"
void main() {
    place = inUv;
    gl_Position = ObjectToClip(FacingCorner());
}
#else
void main() {
    vec4 seen = texture(_MainTex, place);
    vec3 light = pow(1.0 - exp(-seen.rgb), vec3(0.8));
    outColor = vec4(light, seen.a) * _Color.a;
}
#endif
