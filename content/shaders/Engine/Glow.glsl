/*{ "properties": { "_MainTex": "texture clear" },
    "passes": [ { "blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false,
                  "cull": "off" } ] }*/
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
void main() {
    outColor = texture(_MainTex, uv);
}
#endif
