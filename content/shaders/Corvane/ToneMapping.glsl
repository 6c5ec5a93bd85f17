/*{ "properties": { "_MainTex": "texture clear", "_GlowTex": "texture clear" },
    "passes": [ { "depthTest": "off", "cull": "off", "depthWrite": false } ] }*/
// Colours up to 1 stay. Brighter ones turn to a warm white.
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
void main() {
    // Source and target have the same size: nothing lies between pixels.
    vec3 colour = texelFetch(_MainTex, ivec2(uv * vec2(textureSize(_MainTex, 0))), 0).rgb;
    colour += texture(_GlowTex, uv).rgb;
    float light = max(colour.r, max(colour.g, colour.b));
    float root = sqrt(clamp((light - 1.0) / 14.0, 0.0, 1.0));
    float white = 0.55 * root * sqrt(root);
    outColor = vec4(min(mix(colour, light * vec3(1, 0.93, 0.78), white), 1.0), 1);
}
#endif
