/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_BumpTex": "texture flat",
     "_Tiles": "float 1",
     "_Shine": "float 0",
     "_Color": "color 1 1 1 1",
     "_LightDir": "vector 0 0 0 0",
     "_ShadowIntensity": "vector 0.2 0.8 0 0",
     "_SkyLightUp": "vector 0 0 0 0",
     "_SkyLightSide": "vector 0 0 0 0",
     "_SkyLightDown": "vector 0 0 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// Spacecraft and small bodies.
#include "Sky/Lit.glsl"

#ifdef FRAGMENT
void main() {
    outColor = Faded(vec4(LitColour(), 1));
}
#endif
