/*{ "queue": 2000,
  "properties": {
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture clear",
     "_Color": "color 1 1 1 1",
     "_Alpha": "float 1",
     "_Scale": "float 1",
     "_CameraPos": "vector 0 0 0 0",
     "_AnimationTime": "float 0",
     "_MinRadius": "float 8",
     "_MaxRadius": "float 48" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The Sun from afar, as a star. It lies in its node's origin: the vertices hold the same place again.
#include "Sky/Layer.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    float radius = clamp(abs(inUv2.x) * _Scale, _MinRadius, _MaxRadius);
    vec4 centre = ObjectToClip(vec3(0));
    centre.xy += sign(inUv2) * radius * 2.0 * TargetSize.zw * centre.w;
    gl_Position = centre;
    uv = inUv;
}
#else
void main() {
    vec4 colour = Faded(vec4(texture(_MainTex, uv).rgb, _Color.a * _Alpha));
    outColor = vec4(colour.rgb * colour.a, 0);
}
#endif
