/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Color": "color 1 1 1 1", "_DepthTest": "int 4" },
    "passes": [ { "blend": "premultiplied", "depthTest": "_DepthTest", "depthWrite": false,
                  "cull": "off" } ] }*/
// For pictures that cameras have drawn: their colours hold their alpha already.
// Engine/Sprite is for picture files.
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = ScaleAndOffset(inUv, _MainTex_ST);
}
#else
void main() {
    outColor = texture(_MainTex, uv) * vec4(_Color.rgb * _Color.a, _Color.a);
}
#endif
