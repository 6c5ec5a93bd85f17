/*{ "queue": 1003,
  "properties": {
     "_MainTex": "texture black",
     "_BaseScale": "float 5",
     "_SelectedScale": "float 20",
     "_MinStar": "float 1",
     "_AnimationTime": "float",
     "_VisibilityTime": "float",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// The stars of a constellation, over those of the field. The normal holds the corner, as long as the
// star is bright, and the time at which its wave comes: a swelling light that settles down.

VARYING vec2 cell;
VARYING vec3 light;

#ifdef VERTEX
// 0 before its time, 1 at its height, then down to a rest.
float Wave(float age, float rest) {
    return age <= 0.0 ? 0.0 : (1.0 - exp(-14.0 * age)) * mix(rest, 1.0, exp(-3.5 * age));
}

void main() {
    const float Glow = 0.65;  // Of the picture's size: farther out it adds nothing that is seen
    vec2 corner = sign(inNormal.xy);
    float size = abs(inNormal.x) * Glow;
    float seen = _MinStar * Wave(_VisibilityTime - inNormal.z, 0.35);
    float chosen = Wave(_AnimationTime - inNormal.z, 0.3);
    float share = max(seen, chosen);
    cell = inUv;
    light = _Color.rgb * share;
    gl_Position = share <= 0.0 ? Nowhere
                               : StarCorner(inPosition, corner,
                                            size * mix(_BaseScale, _SelectedScale, 0.5 * chosen));
}
#else
void main() {
    outColor = vec4(max(texture(_MainTex, cell).rgb * light, 0.0), 0);
}
#endif
