/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "premultiplied", "depthWrite": false, "cull": "off" },
                { "blend": "premultiplied", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// Names in the sky: a thin dark edge keeps them readable before bright things. It is drawn first, so
// that no letter's edge lies on its neighbour.

VARYING vec2 uv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    // Glyphs fill their rectangles to the last pixel: the edge needs one more on each side.
    vec2 outwards = vec2((gl_VertexID & 2) - 1, 2 * (gl_VertexID & 1) - 1);
    gl_Position = ObjectToClip(inPosition);
    gl_Position.xy += 2 * outwards * TargetSize.zw * gl_Position.w;
    uv = inUv + outwards * _MainTex_TexelSize.xy;
    color = inColor;
}
#else
#if PASS == 0
void main() {
    vec2 pixel = vec2(dFdx(uv.x), dFdy(uv.y));
    float edge = 0;
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            edge = max(edge, texture(_MainTex, uv + pixel * vec2(x, y)).a);
    outColor = vec4(0, 0, 0, 0.7 * edge * color.a);
}
#else
void main() {
    float glyph = texture(_MainTex, uv).a;
    outColor = vec4(color.rgb, 1) * glyph * color.a;
}
#endif
#endif
