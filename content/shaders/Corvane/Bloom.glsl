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

vec3 At(vec2 offset) {
    vec3 colour = texture(_MainTex, uv + offset * _MainTex_TexelSize.xy).rgb;
#if PASS == 0
    colour = clamp(colour - 1.0, 0.0, Brightest);
#endif
    return colour;
}

void main() {
#if PASS == 2
    outColor = vec4(At(vec2(0)) * _Strength, 0);
#else
    vec3 sum = At(vec2(-0.5)) + At(vec2(0.5)) + At(vec2(-0.5, 0.5)) + At(vec2(0.5, -0.5));
    outColor = vec4(sum * 0.25, 1);
#endif
}
#endif
