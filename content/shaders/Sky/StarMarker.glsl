/*{ "queue": 1000,
  "properties": {
     "mvp1": "matrix",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_Alpha": "float 1",
     "_Scale": "float 4.8",
     "_AnimationTime": "float 100",
     "_MinRadius": "float 4",
     "_MaxRadius": "float 32" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// One star outside its field. It looks as it did there, but for a short swelling at the beginning.

VARYING vec2 cell;
VARYING vec3 light;

#ifdef VERTEX
void main() {
    // The corners are twice those of the field, and the scale is 1.2 times as large. A faint star's
    // corners are 1.
    float size = abs(inUv2.x);
    float radius = size * _Scale / (size == 1.0 ? 1.2 : 2.4);
    float share = min(radius / _MinRadius, 1.0);
    float swelling = 0.8 * exp(-3.0 * _AnimationTime) * (1.0 - exp(-12.0 * _AnimationTime));
    light = _Color.rgb * (_Color.a * _Alpha * share * share);
    cell = inUv;
    gl_Position = StarCorner(inPosition, sign(inUv2),
                             clamp(radius, _MinRadius, _MaxRadius) * (1.0 + swelling));
}
#else
void main() {
    outColor = vec4(max(texture(_MainTex, cell).rgb * light, 0.0), 0);
}
#endif
