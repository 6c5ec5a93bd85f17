/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "premultiplied", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// Icons that stand free on the sky: a soft shadow keeps them readable before a bright planet. It
// needs the air that icons have around them.

VARYING vec2 uv;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    color = inColor;
}
#else
const float Reach = 0.085;  // Share of the picture
const float Strength = 1.1;

float Shadow() {
    float sum = 0;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 2.39996;  // Golden angle: even over a disc
        float radius = Reach * sqrt((float(i) + 0.5) / 12);
        sum += texture(_MainTex, uv + radius * vec2(cos(angle), sin(angle))).a;
    }
    return min(1, Strength * sum / 12);
}

void main() {
    vec4 icon = texture(_MainTex, uv);
    float shadow = 0.6 * Shadow() * (1 - icon.a);
    outColor = vec4(icon.rgb * color.rgb * icon.a, icon.a + shadow) * color.a;
}
#endif
