/*{ "queue": 1000,
  "properties": {
     "_MainTex": "texture black",
     "_Color": "color 0.8 0.8 0.8 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The inner side of a sphere. The galaxy's north pole is −x, its centre lies near −z.

VARYING vec3 direction;

#ifdef VERTEX
void main() {
    direction = inPosition;
    gl_Position = ObjectToClip(inPosition);
}
#else
const float Pi = 3.14159265;

void main() {
    vec3 d = normalize(direction);
    vec2 place = vec2(atan(d.y, -d.z) / (2.0 * Pi) + 0.5, asin(-d.x) / Pi + 0.5);
    // Where the longitude leaps, a finer level would show as a seam.
    outColor = vec4(textureLod(_MainTex, place, 0.0).rgb * _Color.rgb, 0);
}
#endif
