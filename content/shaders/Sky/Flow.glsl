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
     "_FlowTex": "texture grey",
     "_AnimPhase": "vector 0 0.5 0 0",
     "_CloudsIntensity": "float 1" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A globe of clouds that drift with the winds.
#define NIGHT 0.6  // Clouds are bright.
#include "Sky/Body.glsl"

#ifdef FRAGMENT
void main() {
    vec3 light = Sunlight(TowardsSun());
    vec3 colour = Tinted(Flowing(_MainTex, uv).rgb) * light;
    outColor = OnGlobe(WithRim(colour, light));
}
#endif
