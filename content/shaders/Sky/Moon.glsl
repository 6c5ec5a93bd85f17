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
     "_LightingLut": "texture white",
     "_Power": "float 3",
     "_Density": "float 10",
     "_RimColor": "color 1 1 1 1",
     "_Shadow1Texture": "texture white",
     "_Shadow1SP": "vector 0 0 0 0",
     "_Shadow1SPNormal": "vector 0 0 1 0",
     "_Shadow1SPDistance": "float 1",
     "_Shadow1ShadowSize": "float 1",
     "_Shadow1PenumbraSize": "float 1",
     "_Shadow1UmbraK": "float 1",
     "_Shadow1PenumbraK": "float 1",
     "_ShadowSRPos": "vector 0 0 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON", "SHADOW_1"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A rocky globe on which the shadow of another body may fall.
#include "Sky/Body.glsl"

#ifdef FRAGMENT
#include "Sky/MoonLook.glsl"

void main() {
    outColor = OnGlobe(Look());
}
#endif
