/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Alpha": "float 1" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// Like Engine/Text, but the material says how opaque the text is. Whoever sets that gives the text's
// colour the same alpha, which therefore doesn't count here.

VARYING vec2 uv;
VARYING vec3 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    color = inColor.rgb;
}
#else
void main() {
    outColor = vec4(color, _Alpha * texture(_MainTex, uv).a);
}
#endif
