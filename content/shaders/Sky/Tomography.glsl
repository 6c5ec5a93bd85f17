/*{ "queue": 1003,
  "properties": {
     "_MainTex": "texture black",
     "_Rotation": "matrix",
     "_Fade": "float 1",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": "premultiplied", "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// A square through a nebula. "_MainTex" holds 64 slices in eight rows, the nearest one first: the
// root of the light that the gas sends, and as alpha what its dust lets through. "_Rotation" leads
// from the squares into the nebula; "_Fade" is what each square adds.

VARYING vec3 place;  // from -1 to 1 in the nebula

#ifdef VERTEX
void main() {
    place = (_Rotation * vec4(inPosition, 1)).xyz;
    gl_Position = ObjectToClip(inPosition);
}
#else
const float Side = 8.0, Cells = 128.0;

vec4 Slice(float number, vec2 at) {
    vec2 tile = vec2(mod(number, Side), floor(number / Side));
    vec2 corner = (tile + clamp(at, 0.5 / Cells, 1.0 - 0.5 / Cells)) / Side;
    return textureLod(_MainTex, vec2(corner.x, 1.0 - corner.y), 0.0);
}

void main() {
    if (dot(place, place) > 1.0)
        discard;
    vec2 at = vec2(place.x, -place.y) * 0.5 + 0.5;
    float depth = clamp((place.z * 0.5 + 0.5) * Side * Side - 0.5, 0.0, Side * Side - 1.001);
    vec4 here = mix(Slice(floor(depth), at), Slice(floor(depth) + 1.0, at), fract(depth));
    outColor = vec4(here.rgb * here.rgb * _Fade * _Color.rgb, 1.0 - pow(here.a, _Fade));
}
#endif
