/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_NeedFade": "float 0", "_Shift": "float 0",
                    "_Width": "float 0", "_LeftFadeBorder": "float 0", "_RightFadeBorder": "float 0" },
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine.glsl"

// Glyphs behind a window that is soft at both ends. All lengths are pixels, counted from the window's
// left edge. A text at rest begins just behind the left fade.

VARYING vec2 uv;
VARYING vec4 color;
VARYING float x;

#ifdef VERTEX
void main() {
    x = inPosition.x + _LeftFadeBorder - _Shift;
    gl_Position = ObjectToClip(vec3(_NeedFade > 0.5 ? x : inPosition.x, inPosition.yz));
    uv = inUv;
    color = inColor;
}
#else
float Fade(float inside, float border) {
    return clamp(inside / max(border, 0.001), 0, 1);
}

void main() {
    float end = _LeftFadeBorder + _Width + _RightFadeBorder;
    float fade = Fade(x, _LeftFadeBorder) * Fade(end - x, _RightFadeBorder);
    float coverage = texture(_MainTex, uv).a;
    outColor = vec4(color.rgb, color.a * coverage * (_NeedFade > 0.5 ? fade : 1));
}
#endif
