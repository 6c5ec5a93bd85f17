/*{ "queue": 2000,
  "properties": {
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_Color": "color 1 1 1 1" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The glow around the plain Sun's disc, on a plane across the view.
#include "Sky/Layer.glsl"

VARYING vec2 place;  // In radii of the disc

#ifdef VERTEX
void main() {
    place = (inUv * 2.0 - 1.0) * 2.4;
    gl_Position = ObjectToClip(vec3(place.x, 0.0, place.y));
}
#else
void main() {
    float r = length(place);
    float light = 0.8 * exp(-5.0 * (r - 1.0)) * step(1.0, r) * smoothstep(2.4, 1.8, r);
    vec4 colour = Faded(vec4(vec3(1.0, 0.6, 0.22) * light, _Color.a));
    outColor = vec4(colour.rgb * colour.a, 0);
}
#endif
