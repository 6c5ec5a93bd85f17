/*{ "queue": 2001,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture clear",
     "_Color": "color 1 1 1 1",
     "_WorldPosition": "vector 0 0 0 0",
     "_FadePower": "float 2",
     "_ClipPower": "float 2",
     "_FakeDistance": "float 1" },
  "keywords": ["COLOR_POST_EFFECT_ON", "FAKE_DISTANCE"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The corona's picture on planes through the star. A plane seen from its edge fades out, and so do
// the parts that lie before the star.
#include "Sky/Layer.glsl"
#include "Sky/FakeDistance.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    place = FromFar(inPosition);
    gl_Position = ObjectToClip(place);
    uv = inUv;
    normal = inNormal;
}
#else
void main() {
    vec3 way = place - CameraPositionInObject;
    // How far the star's centre passes from the way to this place, in radii.
    float aside = length(cross(way, normalize(CameraPositionInObject)));
#ifdef FAKE_DISTANCE
    aside /= _FakeDistance;
#endif
    // Most of each plane is dark: before the star, and in its corners.
    vec2 corner = uv * 2.0 - 1.0;
    float before = pow(clamp(aside, 0.0, 1.0), 6.0 * _ClipPower);
    if (before < 0.002 || dot(corner, corner) > 1.0)
        discard;
    float facing = abs(dot(normal, normalize(way)));
    float light = 0.16 * pow(facing, _FadePower) * before;
    vec4 colour = Faded(vec4(texture(_MainTex, uv).rgb * _Color.rgb * light, 1));
    outColor = vec4(max(colour.rgb * colour.a, 0.0), 0);
}
#endif
