/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white" },
    "passes": [ { "blend": "premultiplied", "depthTest": "off", "depthWrite": false,
                  "cull": "off" } ] }*/
#include "Engine.glsl"

// A picture of the sky without a frame: its black lets the ground through, and towards the edges
// everything fades.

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
    const float SoftEdge = 0.08;  // share of width and height
    const float Dark = 0.14;      // what is brighter covers all that lies behind it
    vec3 light = texture(_MainTex, uv).rgb;
    vec2 inside = smoothstep(0.0, SoftEdge, min(uv, 1.0 - uv));
    float cover = min(max(light.r, max(light.g, light.b)) / Dark, 1.0);
    outColor = vec4(light * color.rgb, cover) * inside.x * inside.y * color.a;
}
#endif
