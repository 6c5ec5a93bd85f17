/*{ "properties": { "_MainTex": "texture clear", "_Parameter": "vector 1 1 0 0" },
    "passes": [ { "depthTest": "off", "cull": "off" }, { "depthTest": "off", "cull": "off" },
                { "depthTest": "off", "cull": "off" }, { "depthTest": "off", "cull": "off" },
                { "depthTest": "off", "cull": "off" } ] }*/
// Pass 0 copies, or takes the mean of four taps. 1 and 2 blur along y and x with a Gaussian of
// seven samples, _Parameter.x pixels apart; 3 and 4 do the same with four samples between pixels.
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
vec4 At(vec2 offset) {
    return texture(_MainTex, uv + offset);
}

// Both sides of the middle.
vec4 Pair(vec2 offset) {
    return At(offset) + At(-offset);
}

void main() {
#if PASS == 0
    outColor = (At(_Taps01.xy) + At(_Taps01.zw) + At(_Taps23.xy) + At(_Taps23.zw)) * 0.25;
#else
    vec2 axis = PASS == 1 || PASS == 3 ? vec2(0, 1) : vec2(1, 0);
    vec2 spacing = axis * _MainTex_TexelSize.xy * _Parameter.x;
#if PASS <= 2
    // Binomial weights of seven samples: 1 6 15 20 15 6 1.
    outColor = (At(vec2(0)) * 20.0 + Pair(spacing) * 15.0 + Pair(spacing * 2.0) * 6.0 +
                Pair(spacing * 3.0)) / 64.0;
#else
    // The same weights, neighbours read together where they balance: 10 15 and 6 1 on each side.
    outColor = (Pair(spacing * 0.6) * 25.0 + Pair(spacing * (15.0 / 7.0)) * 7.0) / 64.0;
#endif
#endif
}
#endif
