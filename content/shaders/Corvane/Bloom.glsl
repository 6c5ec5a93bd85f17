/*{ "properties": { "_MainTex": "texture clear", "_Strength": "float 1" },
    "passes": [ { "depthTest": "off", "cull": "off", "depthWrite": false },
                { "depthTest": "off", "cull": "off", "depthWrite": false },
                { "depthTest": "off", "cull": "off", "depthWrite": false,
                  "blend": ["one", "one", "zero", "one"] } ] }*/
// Glow around what is brighter than 1. Pass 0 finds it, 1 halves the picture, 2 lays it over another.
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
const float Brightest = 6.0;  // More light than this glows no further.

void main() {
    // Where the picture is halved, this is the mean of four pixels.
    vec3 colour = texture(_MainTex, uv).rgb;
#if PASS == 0
    colour = clamp(colour - 1.0, 0.0, Brightest);
#endif
#if PASS != 1
    colour *= _Strength;
#endif
    outColor = vec4(colour, 0);
}
#endif
