/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "premultiplied", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// Names in the sky: a thin dark edge keeps them readable before bright things.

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
    vec2 pixel = vec2(dFdx(uv.x), dFdy(uv.y));
    float glyph = texture(_MainTex, uv).a;
    float around = 0;
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            around = max(around, texture(_MainTex, uv + pixel * vec2(x, y)).a);
    float edge = 0.6 * around * (1 - glyph);
    outColor = vec4(color.rgb * glyph, glyph + edge) * color.a;
}
#endif
