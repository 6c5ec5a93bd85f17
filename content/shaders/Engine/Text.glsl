/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// The texture holds how much of each pixel a glyph covers.

VARYING vec2 uv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    color = inColor;
}
#else
void main() {
    outColor = vec4(color.rgb, color.a * texture(_MainTex, uv).a);
}
#endif
