/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Center": "float 0", "_Length": "float 0",
                    "_Width": "float 20" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// A calm gleam that wanders over a centred caption. Pixels from the caption's left edge.

VARYING vec2 uv;
VARYING vec4 color;
VARYING float x;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    color = inColor;
    x = inPosition.x + _Length / 2;
}
#else
void main() {
    float distance = (x - _Center) / max(_Width, 0.001);
    float gleam = 0.82 + 0.18 * exp(-distance * distance);
    outColor = vec4(color.rgb, color.a * texture(_MainTex, uv).a * gleam);
}
#endif
