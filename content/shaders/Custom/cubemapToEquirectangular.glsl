/*{ "properties": { "_MainTex": "cube", "_Rotation": "matrix", "_Turns": "float 1" },
    "passes": [ { "depthTest": "off", "cull": "off", "depthWrite": false } ] }*/
// A cube map as one picture of all directions: the middle shows what lies along z of _Rotation, a
// quarter of the width to its right what lies along x. With more than one of _Turns it goes on
// beyond both edges.
#include "Engine.glsl"

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
}
#else
void main() {
    const float Pi = 3.14159265;
    vec2 angle = (uv - 0.5) * vec2(2.0 * Pi * _Turns, Pi);
    vec3 way = vec3(sin(angle.x) * cos(angle.y), sin(angle.y), cos(angle.x) * cos(angle.y));
    // Not the smaller levels: neighbours to the left and right of the seam lie far apart in the map.
    outColor = vec4(textureLod(_MainTex, mat3(_Rotation) * way, 0.0).rgb, 1);
}
#endif
