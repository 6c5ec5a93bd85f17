/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Color": "color 1 1 1 1", "_Central": "float 16", "_Height": "float 200" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "back" } ] }*/
#include "Engine.glsl"

// Lines of text around a drum. The one in front is bright, the others fade towards the edges.

VARYING vec2 uv;
VARYING float height;  // above the drum's axis, in pixels

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    height = (ObjectToWorld * vec4(inPosition, 1)).y - ObjectToWorld[3].y;
}
#else
void main() {
    float away = abs(height);
    float central = 1 - smoothstep(_Central - 2, _Central + 2, away);
    float edge = 1 - smoothstep(0.25, 0.48, away / _Height);
    outColor = vec4(_Color.rgb, _Color.a * texture(_MainTex, uv).a * mix(0.33 * edge, 1.0, central));
}
#endif
