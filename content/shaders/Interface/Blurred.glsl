/*{ "queue": 3000,
    "properties": { "_Color": "color 0.1 0.12 0.16 1", "_BluredTargetTexture": "texture clear" },
    "keywords": ["BLUR_ON", "DARKEN_ON"],
    "passes": [ { "blend": "alpha", "depthWrite": false, "cull": "off" } ],
    "warm": [["BLUR_ON"], ["BLUR_ON", "DARKEN_ON"]] }*/
// Ground of a panel: frosted glass before the sky or, where devices are too slow for it, a dark plate.
#include "Engine.glsl"

VARYING float opacity;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    opacity = inColor.a;
}
#else
void main() {
#if defined(BLUR_ON) && !defined(DARKEN_ON)
    vec3 behind = texture(_BluredTargetTexture, gl_FragCoord.xy * TargetSize.zw).rgb;
    outColor = vec4(mix(behind, _Color.rgb, 0.5), _Color.a * opacity);
#else
    outColor = vec4(_Color.rgb, 0.85 * _Color.a * opacity);
#endif
}
#endif
