/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_DetailLTex": "texture grey",
     "_DetailRTex": "texture grey",
     "_LightTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_AAFactor": "float 3" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The plain Sun: two maps that drift against each other, coloured by a gradient.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    place = inPosition;
    normal = inNormal;
}
#else
void main() {
    float facing = max(0.0, dot(normalize(normal), normalize(CameraPositionInObject - place)));
    vec2 tiles = uv * vec2(8.0, 4.0);
    float left = texture(_DetailLTex, tiles + _DetailLTex_ST.zw).r;
    float right = texture(_DetailRTex, tiles + _DetailRTex_ST.zw).r;
    float wide = texture(_DetailLTex, uv * vec2(2.0, 1.0) + 0.25 * _DetailLTex_ST.zw).r;
    float heat = (1.5 * left * right + 0.3 * wide + 0.12) * (0.45 + 0.55 * pow(facing, 0.6));
    vec3 colour = texture(_LightTex, vec2(clamp(heat, 0.01, 0.99), 0.5)).rgb;
    outColor = Faded(vec4(colour, _Color.a * clamp(3.0 * facing * _AAFactor, 0.0, 1.0)));
}
#endif
