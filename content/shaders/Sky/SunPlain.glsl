/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A glowing globe, darker and warmer towards its edge.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = ScaleAndOffset(inUv, _MainTex_ST);
    place = inPosition;
    normal = inNormal;
}
#else
void main() {
    float facing = max(0.0, dot(normalize(normal), normalize(CameraPositionInObject - place)));
    float edge = 0.35 + 0.65 * pow(facing, 0.6);
    vec3 warm = vec3(1.0, mix(0.72, 1.0, edge), mix(0.42, 1.0, edge));
    outColor = Faded(vec4(texture(_MainTex, uv).rgb * _Color.rgb * edge * warm, _Color.a));
}
#endif
