/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture grey",
     "_Opening": "vector 0 0 0 0",
     "_Lamp": "vector 0 0 -1 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "cull": "off",
              "stencil": {"reference": 0, "compare": "equal"}}] }*/
#include "Engine.glsl"
// The ball in the middle of an opened body. Its edges are soft, also where it comes out of the cut faces.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;
VARYING float glow;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    place = inPosition;
    normal = inNormal;
    glow = inUv2.x;
}
#else
#include "Sky/Opening.glsl"

void main() {
    vec3 n = normalize(normal), towardsCamera = CameraPositionInObject - place;
    float facing = max(0.0, dot(n, normalize(towardsCamera)));
    vec3 paint = texture(_MainTex, uv).rgb;
    vec3 lit = paint * (0.34 + 0.78 * max(0.0, dot(n, _Lamp.xyz)));
    // Whatever glows is redder towards its edge.
    vec3 hot = paint * mix(vec3(1.0, 0.76, 0.42), vec3(1.12), pow(facing, 0.7));

    float depth = DepthInOpening(place);
    float cover = clamp(depth / max(fwidth(depth), 1e-6) + 0.5, 0.0, 1.0);
    cover *= DiscCover(normal, towardsCamera, length(place));
    outColor = Faded(vec4(mix(lit, hot, glow), cover));
}
#endif
