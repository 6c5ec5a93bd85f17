/*{ "queue": 2000,
  "properties": {
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_Color": "color 1 1 1 1" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off",
              "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The glow around the plain Sun's disc, on a plane across the view.
#include "Sky/Layer.glsl"
#include "Sky/FarSun.glsl"

VARYING vec2 place;  // In radii of the disc

#ifdef VERTEX
void main() {
    vec3 corner = FromFar(vec3(inUv.x * 2.0 - 1.0, 0.0, inUv.y * 2.0 - 1.0));
    float reach = farness > 0.0 ? 9.0 : 2.4;
    place = (inUv * 2.0 - 1.0) * reach;
    gl_Position = ObjectToClip(corner * reach);
}
#else
void main() {
    float r = max(length(place), 1.0);  // The disc lies over it.
    float light = 0.8 * exp(-5.0 * (r - 1.0)) * (1.0 - smoothstep(1.8, 2.4, r));
    float blaze = 0.8 * exp(-0.6 * (r - 1.0)) * (1.0 - smoothstep(4.0, 9.0, r));
    light = mix(light, blaze, farness);
    vec4 colour = Faded(vec4(vec3(1.0, mix(0.6, 0.74, farness), mix(0.22, 0.4, farness)) * light, _Color.a));
    outColor = vec4(colour.rgb * colour.a, 0);
}
#endif
