/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Color": "color 1 1 1 1" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

VARYING vec2 uv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = ScaleAndOffset(inUv, _MainTex_ST);
    color = inColor * _Color;
}
#else
void main() {
    outColor = texture(_MainTex, uv) * color;
}
#endif
