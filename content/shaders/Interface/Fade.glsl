/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_FadeTop": "float 0", "_FadeBottom": "float 0",
                    "_FadeLeft": "float 0", "_FadeRight": "float 0" },
    "passes": [ { "blend": "premultiplied", "depthTest": "off", "depthWrite": false,
                  "cull": "off" } ] }*/
#include "Engine.glsl"

// A camera's picture that gets transparent towards its edges. Widths are shares of the picture; 0 is
// a hard edge. Its colours hold their alpha already, so both fade alike.

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
float Fade(float distance, float width) {
    return width > 0 ? clamp(distance / width, 0, 1) : 1;
}

void main() {
    outColor = texture(_MainTex, uv) * Fade(1 - uv.y, _FadeTop) * Fade(uv.y, _FadeBottom) *
               Fade(uv.x, _FadeLeft) * Fade(1 - uv.x, _FadeRight);
}
#endif
