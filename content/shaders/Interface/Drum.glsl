/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// A strip that moves over the drum's fixed ground; both lie in one texture.

VARYING vec2 stripUv;
VARYING vec2 groundUv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    stripUv = inUv;
    groundUv = inUv2;
    color = inColor;
}
#else
void main() {
    vec4 strip = texture(_MainTex, stripUv);
    vec4 ground = texture(_MainTex, groundUv);
    float groundPart = ground.a * (1 - strip.a);
    float alpha = strip.a + groundPart;
    vec3 mixed = (strip.rgb * strip.a + ground.rgb * groundPart) / max(alpha, 0.001);
    outColor = vec4(mixed, alpha) * color;
}
#endif
