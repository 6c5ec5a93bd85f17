/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_MaskTex": "texture white" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

VARYING vec2 uv;
VARYING vec2 maskUv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    maskUv = inUv2;
    color = inColor;
}
#else
void main() {
    outColor = texture(_MainTex, uv) * color;
    outColor.a *= texture(_MaskTex, maskUv).a;
}
#endif
