/*{ "queue": 2000,
  "properties": {
     "_MainTex": "texture grey",
     "_MaskTex": "texture white",
     "_Color": "color 1 1 1 1" },
  "passes": [{"depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The corona's picture: rays that wander outwards, on a ring from the limb to the picture's edge.

VARYING vec2 polar;  // Angle, distance from the limb: 0 to 1

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    polar = inUv;
}
#else
void main() {
    float r = polar.y;
    float slow = texture(_MainTex, vec2(polar.x, 0.35 * r - 0.012 * SceneTime)).r;
    float quick = texture(_MainTex, vec2(2.0 * polar.x + 0.3, 0.8 * r - 0.03 * SceneTime)).r;
    float ray = smoothstep(0.3, 0.85, 0.65 * slow + 0.35 * quick);
    float light = exp(-4.2 * r / mix(0.35, 1.2, ray)) * (0.35 + 1.1 * ray);
    light *= texture(_MaskTex, vec2(0.5, r)).r;
    outColor = vec4(_Color.rgb * light, light);
}
#endif
