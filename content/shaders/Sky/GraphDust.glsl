/*{ "queue": 1001,
  "properties": {
     "_Scale": "float 1",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// Faint specks around a constellation that is seen in depth.

VARYING vec2 corner;

#ifdef VERTEX
void main() {
    const float Smaller = 0.1;
    corner = sign(inUv);
    gl_Position = StarCorner(inPosition, corner, abs(inUv.x) * _Scale * Smaller);
}
#else
void main() {
    float light = 1.0 - smoothstep(0.0, 1.0, length(corner));
    outColor = vec4(_Color.rgb * (0.35 * light * light), 0);
}
#endif
