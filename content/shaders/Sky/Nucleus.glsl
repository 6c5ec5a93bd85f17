/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_BumpTex": "texture flat",
     "_Color": "color 1 1 1 1",
     "_Tint": "float 0.1",
     "_LightDir": "vector 0 0 0 0",
     "_ShadowIntensity": "vector 0.2 0.8 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The dark core of a comet. Its own haze lights it from all sides, most from where the Sun stands: the
// night side is seen as well, with its hills.
#define LUMPY
#include "Sky/Body.glsl"

#ifdef FRAGMENT
void main() {
    vec3 n = BumpedNormal();
    float sun = max(0.0, TowardsSunOnRock());
    vec3 brightest = normalize(_LightDir.xyz + 1.5 * normalize(CameraPositionInObject));
    float haze = max(0.0, 0.3 + 0.7 * dot(n, brightest));
    vec3 light = vec3(1.1, 1.07, 1.0) * sun + vec3(1.8, 2.0, 2.2) * _ShadowIntensity.x * haze * (1.0 - 0.7 * sun);
    outColor = OnGlobe(Tinted(OnMap(_MainTex, uv).rgb) * light);
}
#endif
