/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_Color": "color 1 1 1 1",
     "_LightDir": "vector 0 1 0 0",
     "_CameraPos": "vector 0 0 3 0",
     "_CameraHeight2": "float 9",
     "_InvWaveLength": "color 5.602 9.473 19.644 1",
     "_OuterRadius": "float 1.03",
     "_OuterRadius2": "float 1.0609",
     "_InnerRadius": "float 1",
     "_KrESun": "float 0.0375",
     "_KmESun": "float 0.0225",
     "_Kr4PI": "float 0.0314",
     "_Km4PI": "float 0.0188",
     "_Scale": "float 33",
     "_ScaleDepth": "float 0.25",
     "_ScaleOverScaleDepth": "float 133",
     "_ScaleRadius": "float 1",
     "_Shadow1Texture": "texture white",
     "_Shadow1SP": "vector 0 0 0 0",
     "_Shadow1SPNormal": "vector 0 0 1 0",
     "_Shadow1SPDistance": "float 1",
     "_Shadow1ShadowSize": "float 1",
     "_Shadow1PenumbraSize": "float 1",
     "_Shadow1UmbraK": "float 1",
     "_Shadow1PenumbraK": "float 1",
     "_ShadowSRPos": "vector 0 0 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON", "SCATTERING_IN_PIXEL", "SHADOW_1"],
  "passes": [{"blend": ["one", "oneMinusSrcColor", "zero", "one"], "depthWrite": false,
              "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The air before a globe: sunlight scattered on the way to the camera, after O'Neil's model (GPU Gems 2, 2005).
#include "Sky/Layer.glsl"
#include "Sky/Eclipse.glsl"

VARYING vec3 place;
#ifndef SCATTERING_IN_PIXEL
VARYING vec3 scattered;
#endif

const int Samples = 4;

// Optical depth along a ray that leaves at this cosine from the vertical, as a share of the depth
// straight up. The polynomial fits a scale depth of 0.25.
float OpticalDepth(float cosine) {
    float x = 1.0 - cosine;
    return _ScaleDepth * exp(-0.00287 + x * (0.459 + x * (3.83 + x * (-6.80 + x * 5.25))));
}

vec3 Scattered(vec3 ground) {
    vec3 camera = _CameraPos.xyz, ray = ground - camera;
    float far = length(ray);
    ray /= far;

    // The way begins where the ray enters the shell, or at a camera inside.
    vec3 start = camera;
    if (_CameraHeight2 > _OuterRadius2) {
        float b = dot(camera, ray), c = _CameraHeight2 - _OuterRadius2;
        float near = max(0.0, -b - sqrt(max(0.0, b * b - c)));
        start = camera + ray * near;
        far -= near;
    }
    float startHeight = length(start);
    float startDepth = exp((_InnerRadius - startHeight) * _ScaleOverScaleDepth);
    float startOffset = startDepth * OpticalDepth(dot(-ray, start) / startHeight);

    float part = far / float(Samples), scaled = part * _Scale;
    vec3 at = start + ray * part * 0.5, sum = vec3(0);
    for (int i = 0; i < Samples; ++i) {
        float height = length(at);
        float depth = exp(_ScaleOverScaleDepth * (_InnerRadius - height));
        float light = OpticalDepth(dot(_LightDir.xyz, at) / height);
        float view = OpticalDepth(dot(-ray, at) / height);
        float way = clamp(depth * (light + view) - startOffset, 0.0, 50.0);
        sum += exp(-way * (_InvWaveLength.rgb * _Kr4PI + _Km4PI)) * depth * scaled;
        at += ray * part;
    }
    return sum * (_InvWaveLength.rgb * _KrESun + _KmESun) * Eclipse(ground);
}

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    place = inPosition;
#ifndef SCATTERING_IN_PIXEL
    scattered = Scattered(inPosition);
#endif
}
#else
void main() {
#ifdef SCATTERING_IN_PIXEL
    vec3 scattered = Scattered(place);
#endif
    float day = smoothstep(-0.15, 0.25, dot(normalize(place), _LightDir.xyz));
    day *= DiscCover(place, _CameraPos.xyz - place);
    outColor = Faded(vec4((1.0 - exp(-scattered)) * day * _Color.a, 0));
}
#endif
