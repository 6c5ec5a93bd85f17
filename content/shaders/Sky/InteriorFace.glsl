/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture grey",
     "_Lamp": "vector 0 0 -1 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "cull": "off",
              "stencil": {"reference": 0, "compare": "equal"}}] }*/
#include "Engine.glsl"
// A cut face with its painted layers. It has a lamp of its own, so it can be read on the night side.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;
VARYING float glow;

#ifdef VERTEX
void main() {
    // A hair too large: the stencil cuts it where the globe begins, and no gap is left.
    gl_Position = ObjectToClip(inPosition * 1.004);
    uv = inUv;
    place = inPosition;
    normal = inNormal;
    glow = inUv2.x;
}
#else
void main() {
    float lamp = 0.58 + 0.48 * max(0.0, dot(normalize(normal), _Lamp.xyz));
    // Less light reaches the corner between both faces.
    lamp *= mix(0.68, 1.0, smoothstep(0.0, 0.45, length(place.xz)));
    vec3 paint = texture(_MainTex, uv).rgb;
    outColor = Faded(vec4(paint * mix(lamp, 1.06, glow), 1));
}
#endif
