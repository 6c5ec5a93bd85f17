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
void main() {
    float towardsSun = TowardsSun();
    vec3 light = Sunlight(towardsSun);
    float clouds = OnMap(_CloudsTex, ScaleAndOffset(uv, _CloudsTex_ST)).r;
    vec3 colour = Tinted(mix(OnMap(_MainTex, uv).rgb * 1.1, vec3(0.95), clouds)) * light;
    float darkness = clamp(1.0 - (0.5 + 0.5 * towardsSun - 0.42) / 0.10, 0.0, 1.0);
    colour += OnMap(_NightTex, uv).rgb * (1.0 - 0.7 * clouds) * darkness;
    colour += _CloudsColor.rgb * clouds * darkness * 0.2;
    outColor = OnGlobe(colour);
}
#endif
