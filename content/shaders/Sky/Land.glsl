/*{ "queue": 8000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_BumpTex": "texture flat",
     "_ShadowTex": "texture black",
     "_Tiles": "float 1",
     "_Shine": "float 0",
     "_Color": "color 1 1 1 1",
     "_LightDir": "vector 0 0 0 0",
     "_ShadowIntensity": "vector 0.2 0.8 0 0",
     "_SkyLightUp": "vector 0 0 0 0",
     "_SkyLightSide": "vector 0 0 0 0",
     "_SkyLightDown": "vector 0 0 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The ground around a landed craft. It is drawn after the globe below it, and fades at its rim.
#define GROUND
#include "Sky/Lit.glsl"

#ifdef FRAGMENT
void main() {
    float alpha = _Color.a * colour.a;
    if (alpha < 0.01)
        discard;  // What isn't seen hides nothing.
    // What the craft hides of the sky, from above; the picture's border lies 1.25 radii away.
    float hidden = texture(_ShadowTex, clamp(place.xz / 2.5 + 0.5, 0.0, 1.0)).r;
    outColor = Faded(vec4(LitColour() * (1.0 - 0.85 * pow(hidden, 0.6)), alpha));
}
#endif
