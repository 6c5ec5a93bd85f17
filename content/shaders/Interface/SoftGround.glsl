/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Full": "float 0" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// A ground whose upper edge is soft; with _Full 1 it has none.

VARYING float height;
VARYING vec4 color;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    height = inUv.y;
    color = inColor;
}
#else
void main() {
    outColor = vec4(color.rgb, color.a * mix(smoothstep(0.0, 1.0, 1.0 - height), 1.0, _Full));
}
#endif
