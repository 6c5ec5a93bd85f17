/*{ "properties": { "_MainTex": "texture clear" },
    "passes": [ { "depthTest": "off", "cull": "off" },
                { "blend": ["one", "one", "zero", "one"], "depthTest": "off", "cull": "off" } ] }*/
#include "Engine.glsl"
// A picture as it is; the second pass adds it to what is there.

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
