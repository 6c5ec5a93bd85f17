/*{ "queue": 1001,
  "properties": {
     "mvp1": "matrix",
     "_Radius": "float 1",
     "_Light": "float 1",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The soft light of a deep-sky object from afar, in a circle.

VARYING vec2 corner;

#ifdef VERTEX
void main() {
    corner = inUv * 2.0 - 1.0;
    gl_Position = ObjectToClip(vec3(corner * _Radius, 0));
}
#else
void main() {
    float r = length(corner);
    float glow = 0.5 * exp(-5.0 * r * r) + 0.25 * exp(-40.0 * r * r);
    outColor = vec4(_Color.rgb * (_Color.a * _Light * glow * (1.0 - smoothstep(0.7, 1.0, r))), 0);
}
#endif
