/*{ "queue": 2004,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture grey",
     "_Color": "color 1 1 1 1",
     "_DistanceFade": "float 1" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// Loops of fire: threads that drift along an arch, and whose light comes and goes.
#include "Sky/Layer.glsl"

VARYING vec2 uv;
VARYING vec2 times;  // Delay, duration

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    times = inUv2;
}
#else
void main() {
    float phase = 0.5 - 0.5 * cos(6.2831853 * (SceneTime - times.x) / max(times.y, 0.1));
    float thread = texture(_MainTex, vec2(uv.y * 0.1 + times.y, uv.x * 0.4 - 0.03 * SceneTime)).r;
    thread = smoothstep(0.35, 0.85, thread);
    float across = uv.y * 2.0 - 1.0;
    float soft = (1.0 - across * across) * smoothstep(0.0, 0.02, uv.x) * smoothstep(1.0, 0.98, uv.x);
    float light = 5.0 * _Color.a * (0.25 + 1.6 * thread) * soft * soft * (0.25 + 0.75 * phase) * _DistanceFade;
    vec4 colour = Faded(vec4(_Color.rgb * light, 1));
    outColor = vec4(max(colour.rgb * colour.a, 0.0), 0);
}
#endif
