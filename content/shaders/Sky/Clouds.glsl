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
     "_ShadowIntensity": "vector 0.2 0.8 0 0",
     "_CloudsTex": "texture black",
     "_CloudsColor": "color 0 0 0 1",
     "_NightTex": "texture black" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A solid globe under one layer of drifting clouds, with the lights of its night side.
#include "Sky/Body.glsl"

#ifdef FRAGMENT
#include "Sky/CloudsLook.glsl"

void main() {
    outColor = OnGlobe(Look());
}
#endif
