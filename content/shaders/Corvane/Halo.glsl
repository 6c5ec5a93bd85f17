/*{ "queue": 1999,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_WorldPosition": "vector 0 0 0 0",
     "_FakeDistance": "float 1" },
  "keywords": ["COLOR_POST_EFFECT_ON", "FAKE_DISTANCE"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The glow around a star: it fades from the limb on, and ends at the quad's edge.
#include "Sky/Layer.glsl"
#include "Sky/FakeDistance.glsl"

VARYING vec2 place;  // In radii of the star
VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(FromFar(inPosition));
    place = inPosition.xy;
    uv = inUv;
}
#else
void main() {
    const float Edge = 3.5;
    float r = length(place);
    float light = 0.55 * exp(-3.0 * max(r - 1.0, 0.0));
    light += 0.1 / (1.0 + pow(2.2 * max(r - 0.6, 0.0), 2.0));
    light *= pow(max(1.0 - r / Edge, 0.0), 0.8);
    vec4 colour = Faded(vec4(texture(_MainTex, uv).rgb * _Color.rgb * light, _Color.a));
    outColor = vec4(max(colour.rgb * colour.a, 0.0), 0);
}
#endif
