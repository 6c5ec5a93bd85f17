/*{ "queue": 2000,
  "properties": { "mvp1": "matrix" },
  "passes": [{"blend": ["zero", "one", "zero", "one"], "cull": "off"}] }*/
#include "Engine.glsl"
// The closed parts of an opened body: only depth, which hides what lies behind them.

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
}
#else
void main() {
    outColor = vec4(0);
}
#endif
