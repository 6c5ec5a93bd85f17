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
     "shadowMatrix": "matrix",
     "shadowValues": "vector 0 1 0 0",
     "shadowTexture": "texture clear" },
  "keywords": ["COLOR_POST_EFFECT_ON", "RINGSHADOW_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A globe on which rings throw their shadow.
#define NIGHT 0.6  // Clouds are bright.
#include "Sky/Body.glsl"

#ifdef FRAGMENT
void main() {
    vec3 light = Sunlight(TowardsSun()) * RingShadow();
    vec3 colour = Tinted(OnMap(_MainTex, uv).rgb) * light;
    outColor = OnGlobe(colour);
}
#endif
