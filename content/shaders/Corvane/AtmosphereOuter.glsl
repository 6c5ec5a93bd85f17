/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_AtmosphereLut": "texture clear",
     "_LightingLut": "texture white",
     "_AtmosphereScale": "float 1",
     "_Color": "color 1 1 1 1",
     "_LightDir": "vector 0 1 0 0",
     "_LightPosition": "vector 0 0 0 0",
     "_WorldToLocal": "matrix",
     "_Mie": "vector 0 0 1 0",
     "_Rayleigh": "float 0",
     "_DistanceFade": "float 1",
     "_HorizonLengthRecip": "float 1",
     "_Ground": "float 0.97",
     "_NightGlow": "color 0 0 0 0",
     "_Power": "float 3" },
  "keywords": ["COLOR_POST_EFFECT_ON", "CAMERA_OUTSIDE"],
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "front",
              "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The air beyond a globe's edge: a shell seen from its inner side.
#include "Sky/Layer.glsl"

VARYING vec3 place;  // In the world, from the camera

#ifdef VERTEX
// Below 0 where the globe will cover the air.
float BesideGlobe(vec3 position) {
    const float Globe = 0.9;  // Of the shell, with room for its edge
    vec3 ray = normalize(position - CameraPositionInObject);
    float middle = -dot(CameraPositionInObject, ray);
    return middle > 0.0 ? length(CameraPositionInObject + ray * middle) - Globe : 1.0;
}

void main() {
    gl_Position = ObjectToClip(inPosition);
    // As a difference first: far from the origin single precision would tremble.
    place = mat3(ObjectToWorld) * (inPosition - CameraPositionInObject);
    gl_CullDistance[0] = BesideGlobe(inPosition);
}
#else
// By night the highest air glows by itself: a thin line above the horizon, for those who are near.
// `middle`: how far away the ray is lowest. Seen from within that air, the line fades upwards.
vec3 NightGlow(vec3 camera, float lowest, float middle) {
    float height = (lowest - _Ground) / (1.0 - _Ground);
    float off = (height - 0.36) / 0.05;  // Not by pow: below 0 cards may answer anything.
    float line = exp(-off * off) + 0.35 * exp(-abs(height - 0.1) * 9.0);
    return _NightGlow.rgb * line * smoothstep(0.0, 0.1, middle) *
           (1.0 - smoothstep(1.1, 1.5, length(camera)));
}

void main() {
    // The shell is the unit sphere here.
    vec3 camera = (_WorldToLocal * vec4(CameraPosition, 1)).xyz;
    vec3 ray = normalize(mat3(_WorldToLocal) * place);
    float middle = -dot(camera, ray);
    vec3 lowest = camera + ray * middle;
    float reach = sqrt(max(0.0, 1.0 - dot(lowest, lowest)));
    float from = max(0.0, middle - reach), to = middle + reach;
    float depth = clamp((to - from) * _HorizonLengthRecip * _AtmosphereScale, 0.0, 1.0);

    vec3 above = middle > 0.0 ? normalize(lowest) : normalize(camera);
    float angle = 0.5 + 0.5 * dot(above, _LightDir.xyz);
    vec4 air = texture(_AtmosphereLut, vec2(0.5, pow(depth, _Power / 2.0)));
    vec4 light = texture(_LightingLut, vec2(0.5, angle));
    float c = dot(ray, _LightDir.xyz);
    vec3 colour = air.rgb * light.rgb * (1.0 + _Rayleigh * (1.0 + c * c));
    float mie = _Mie.y / pow(max(_Mie.z + _Mie.x * c, 1e-4), 1.5) * _Mie.w;
    colour += min(mie, 1.0) * light.rgb * air.a;
    float cover = air.a * light.a * _DistanceFade * _Color.a;
    vec3 glow = NightGlow(camera, length(lowest), middle) * (1.0 - light.a) * _Color.a;
    float brightest = max(glow.r, max(glow.g, glow.b));
    vec3 shown = colour * _Color.rgb * cover + glow;
    // Bright air outshines the stars behind it.
    float day = max(shown.r, max(shown.g, shown.b));
    cover = max(max(cover, brightest), 0.95 * smoothstep(0.02, 0.35, day));
    outColor = Faded(vec4(shown / max(cover, 1e-4), cover));
}
#endif
