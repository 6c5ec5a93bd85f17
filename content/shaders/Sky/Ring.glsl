/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_ShadowTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_LightDir": "vector 0 0 0 0",
     "_ShadowIntensity": "vector 0.2 0.8 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A ring as a strip over its radius, with the shadow of its planet.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec2 place;  // In planet radii; the node is turned so that +y here points away from the Sun.
VARYING vec3 position;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = ScaleAndOffset(inUv, _MainTex_ST);
    place = inUv2;
    position = inPosition;
}
#else
void main() {
    vec4 strip = texture(_MainTex, uv);
    vec2 behind = vec2(0.5 + place.x / 3.0, place.y / 3.0 * _ShadowTex_ST.y);
    float shadow = place.y > 0.0 ? texture(_ShadowTex, clamp(behind, 0.01, 0.99)).r : 1.0;
    bool sunlitSide = _LightDir.y * (CameraPositionInObject.y - position.y) > 0.0;
    // The lower the view, the more of the ring lies on its way.
    vec3 view = normalize(CameraPositionInObject - position);
    float thin = 1.0 - strip.a;
    strip.a = 1.0 - pow(thin, clamp(0.8 / max(abs(view.y), 0.01), 1.0, 2.5));
    // Dense rings are dark from behind, thin ones shine.
    float light = sunlitSide ? 0.35 + 0.65 * min(1.0, 3.0 * abs(_LightDir.y))
                             : 0.05 + 1.1 * thin;
    light *= mix(0.15 * _ShadowIntensity.x, 1.0, shadow);
    // Of the pixels at both edges it covers a part. Seen from the side it is all edge, and stays.
    float inside = min(uv.x, 1.0 - uv.x), pixel = max(fwidth(uv.x), 1e-6);
    float cover = clamp(inside / pixel + min(pixel, 0.5), 0.0, 1.0);
    outColor = Faded(vec4(strip.rgb * light, strip.a * cover * _Color.a));
}
#endif
