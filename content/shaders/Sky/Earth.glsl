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
     "_ShadowSRPos": "vector 0 0 0 0",
     "_CloudsGlossLightTex": "texture black",
     "_FlowTex": "texture grey",
     "_NightColor": "vector 0 0 0 0",
     "_AnimPhase": "vector 0 0.5 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON", "SHADOW_1"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The Earth by day and by night. Clouds, sea and city lights share one map: red, green, blue.
#include "Sky/Body.glsl"

#ifdef FRAGMENT
void main() {
    vec3 n = BumpedNormal(), smoothNormal = normalize(normal);
    float clouds = Flowing(_CloudsGlossLightTex, uv).r;
    vec2 seaAndLights = texture(_CloudsGlossLightTex, uv).gb;
    float towardsSun = dot(mix(n, smoothNormal, clouds), _LightDir.xyz);
    vec3 eclipse = Eclipse();
    vec3 light = Sunlight(towardsSun) * eclipse;

    vec3 ground = texture(_MainTex, uv).rgb * 1.15;
    vec3 colour = Tinted(ground * (1.0 - 0.95 * clouds) + 0.95 * clouds) * light;

    vec3 view = normalize(CameraPositionInObject - place);
    vec3 halfway = normalize(view + _LightDir.xyz);
    float day = smoothstep(-0.02, 0.1, dot(smoothNormal, _LightDir.xyz));
    float glint = 0.55 * pow(max(0.0, dot(smoothNormal, halfway)), 70.0) * seaAndLights.x * (1.0 - clouds);
    colour += vec3(1.0, 0.94, 0.82) * glint * day * eclipse;

    float darkness = clamp(1.0 - (0.5 + 0.5 * dot(smoothNormal, _LightDir.xyz) - 0.42) / 0.10, 0.0, 1.0);
    colour += seaAndLights.y * (1.0 - 0.7 * clouds) * darkness * _NightColor.rgb * 0.7;
    outColor = Faded(vec4(WithRim(colour, light), _Color.a));
}
#endif
