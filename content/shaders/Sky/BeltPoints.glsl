/*{ "queue": 1000,
  "properties": {
     "_MeanRadius": "float 1", "_rVariance": "float", "_yVariance": "float",
     "_CameraPos": "vector", "_MeanDistance": "float 1",
     "_Year": "float", "_Alpha": "float 1", "_PixelScale": "float 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/Belt.glsl"
// Asteroids that are too far away for a shape.

VARYING vec2 corner;
VARYING vec3 light;

#ifdef VERTEX
void main() {
    Asteroid a = PlaceAsteroid();
    // From far away the points lie upon each other: without this they would add up to a white ring.
    float crowd = min(pow(a.belt / (300.0 * _PixelScale), 1.2), 1.0);
    float share = _Alpha * (1.0 - StoneShare(a)) * crowd;
    if (share <= 0.004) {
        gl_Position = Nowhere;
        return;
    }
    float chance = inNormal.x;
    float radius = mix(1.1, 2.3, chance * chance) * _PixelScale;
    // Whoever looks along the belt sees all of them in a narrow strip: fewer stand out, and grey ones.
    float above = abs(normalize(_CameraPos.xyz).y);
    float outside = smoothstep(1.1, 2.0, length(_CameraPos.xyz) / _MeanRadius);
    share *= mix(1.0, 0.25 + 0.75 * smoothstep(0.05, 0.4, above), outside);
    vec3 colour = mix(vec3(dot(inColor.rgb, vec3(0.33))), inColor.rgb, 0.35);
    light = colour * mix(0.28, 0.8, chance) * share;
    corner = inTangent.xy * 2.0 - 1.0;
    a.centre.xy += corner * radius * 2.0 * TargetSize.zw * a.centre.w;
    a.centre.z = 0.0;
    gl_Position = a.centre;
}
#else
void main() {
    outColor = vec4(light * (1.0 - smoothstep(0.35, 1.0, length(corner))), 0);
}
#endif
