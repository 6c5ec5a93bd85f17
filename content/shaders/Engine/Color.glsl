/*{ "queue": 4000,
    "properties": { "_Color": "color 1 1 1 1" },
    "passes": [ { "blend": "alpha", "depthTest": "off", "cull": "off" } ] }*/
#include "Engine.glsl"

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
}
#else
void main() {
    outColor = _Color;
}
#endif
