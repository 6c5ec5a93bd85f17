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
    // Source and target lie pixel on pixel.
    vec3 colour = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0).rgb;
    colour += textureLod(_GlowTex, uv, 0.0).rgb;
    float light = max(colour.r, max(colour.g, colour.b));
    if (light > 1.0) {
        float root = sqrt(min((light - 1.0) * (1.0 / 14.0), 1.0));
        float white = 0.55 * root * sqrt(root);
        colour = min(mix(colour, light * vec3(1, 0.93, 0.78), white), 1.0);
    }
    outColor = vec4(colour, 1);
}
#endif
