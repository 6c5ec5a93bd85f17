/*{ "properties": { "_MainTex": "texture white", "_Color": "color 1 1 1 1" } }*/
#include "Engine.glsl"

const float Shadow = 0.2;  // Brightness of the side away from the light

VARYING vec2 uv;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = ScaleAndOffset(inUv, _MainTex_ST);
    normal = NormalToWorld(inNormal);
}
#else
void main() {
    float light = Shadow + (1 - Shadow) * max(0.0, dot(normalize(normal), LightDirection));
    vec4 surface = texture(_MainTex, uv) * _Color;
    outColor = vec4(surface.rgb * LightColor.rgb * light, surface.a);
}
#endif
