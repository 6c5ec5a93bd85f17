/*{ "queue": 2000,
  "properties": {
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_BumpTex": "texture flat",
     "_ColorHD": "color 1 1 1 1",
     "_ShadowIntensityHD": "vector 0.2 0.8 0 0",
     "_FadeColorOfGlobe": "color 1 1 1 1",
     "_OpacityOfGlobe": "float 1",
     "_MainTexOfGlobe": "texture white",
     "_BumpTexOfGlobe": "texture flat",
     "_TintOfGlobe": "float 0.1",
     "_LightDirOfGlobe": "vector 0 0 0 0",
     "_LightingLutOfGlobe": "texture white",
     "_PowerOfGlobe": "float 3",
     "_DensityOfGlobe": "float 0",
     "_RimColorOfGlobe": "color 1 1 1 1",
     "_Shadow1TextureOfGlobe": "texture white",
     "_Shadow1SPOfGlobe": "vector 0 0 0 0",
     "_Shadow1SPNormalOfGlobe": "vector 0 0 1 0",
     "_Shadow1SPDistanceOfGlobe": "float 1",
     "_Shadow1ShadowSizeOfGlobe": "float 1",
     "_Shadow1PenumbraSizeOfGlobe": "float 1",
     "_Shadow1UmbraKOfGlobe": "float 1",
     "_Shadow1PenumbraKOfGlobe": "float 1",
     "_ShadowSRPosOfGlobe": "vector 0 0 0 0",
     "_CloudsGlossLightTexOfGlobe": "texture black",
     "_CloudsColorOfGlobe": "color 0 0 0 1",
     "_NightTexOfGlobe": "texture black",
     "_FlowTexOfGlobe": "texture grey",
     "_NightColorOfGlobe": "vector 0 0 0 0",
     "_AnimPhaseOfGlobe": "vector 0 0.5 0 0" },
  "keywords": ["SKY_EARTH_OF_GLOBE", "SKY_MOON_OF_GLOBE", "SKY_GLOBELUT_OF_GLOBE", "SKY_CLOUDS_OF_GLOBE", "SHADOW_1_OF_GLOBE",
               "COLOR_POST_EFFECT_ON_OF_GLOBE"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The ground of a globe made of tiles: it looks like that globe, whose values it has, but sharper.
#define TILES

#define _Color _ColorHD
#define _ShadowIntensity _ShadowIntensityHD
#define _FadeColor _FadeColorOfGlobe
#define _Opacity _OpacityOfGlobe
#define _Tint _TintOfGlobe
#define _LightDir _LightDirOfGlobe

#ifdef COLOR_POST_EFFECT_ON_OF_GLOBE
#define COLOR_POST_EFFECT_ON
#endif
#ifdef SHADOW_1_OF_GLOBE
#define SHADOW_1
#endif

#if defined(SKY_EARTH_OF_GLOBE) || defined(SKY_MOON_OF_GLOBE) || defined(SKY_GLOBELUT_OF_GLOBE)
#define HAS_LightingLut
#define _LightingLut _LightingLutOfGlobe
#define HAS_RimColor
#define _RimColor _RimColorOfGlobe
#define _Power _PowerOfGlobe
#define _Density _DensityOfGlobe
#endif

#if defined(SKY_EARTH_OF_GLOBE) || defined(SKY_MOON_OF_GLOBE)
#define HAS_Shadow1Texture
#define _Shadow1Texture _Shadow1TextureOfGlobe
#define _Shadow1SP _Shadow1SPOfGlobe
#define _Shadow1SPNormal _Shadow1SPNormalOfGlobe
#define _Shadow1SPDistance _Shadow1SPDistanceOfGlobe
#define _Shadow1ShadowSize _Shadow1ShadowSizeOfGlobe
#define _Shadow1PenumbraSize _Shadow1PenumbraSizeOfGlobe
#define _Shadow1UmbraK _Shadow1UmbraKOfGlobe
#define _Shadow1PenumbraK _Shadow1PenumbraKOfGlobe
#define _ShadowSRPos _ShadowSRPosOfGlobe
#endif

#ifdef SKY_EARTH_OF_GLOBE
#define NIGHT 0.5
#define HAS_FlowTex
#define _FlowTex _FlowTexOfGlobe
#define _AnimPhase _AnimPhaseOfGlobe
#define _CloudsGlossLightTex _CloudsGlossLightTexOfGlobe
#define _NightColor _NightColorOfGlobe
#endif

#ifdef SKY_CLOUDS_OF_GLOBE
#define _CloudsColor _CloudsColorOfGlobe
#define _NightTex _NightTexOfGlobe
#endif

#include "Sky/Body.glsl"

#ifdef FRAGMENT
#if defined(SKY_EARTH_OF_GLOBE)
#include "Sky/EarthLook.glsl"
#elif defined(SKY_MOON_OF_GLOBE)
#include "Sky/MoonLook.glsl"
#elif defined(SKY_GLOBELUT_OF_GLOBE)
#include "Sky/GlobeLutLook.glsl"
#elif defined(SKY_CLOUDS_OF_GLOBE)
#include "Sky/CloudsLook.glsl"
#else
#include "Sky/GlobeLook.glsl"
#endif

void main() {
    FindPlace();
    outColor = OnGlobe(Look());
}
#endif
