/*{ "queue": 3000,
    "properties": { "_MainTex": "texture clear", "_Color": "color 1 1 1 1" },
    "passes": [ { "blend": "alpha", "depthTest": "off", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
void main() {
    outColor = texture(_MainTex, uv) * _Color;
}
#endif
