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
VARYING vec2 aside;    // From the line between the camera and the star's centre, in radii
VARYING vec3 way;      // From the camera
VARYING float height;  // Of the camera above the plane

#ifdef VERTEX
void main() {
    vec3 place = FromFar(inPosition);
    gl_Position = ObjectToClip(place);
    uv = inUv;
    vec3 axis = normalize(CameraPositionInObject);
    vec3 right = normalize(cross(axis, abs(axis.y) < 0.9 ? vec3(0, 1, 0) : vec3(1, 0, 0)));
    aside = vec2(dot(inPosition, right), dot(inPosition, cross(axis, right)));
    way = place - CameraPositionInObject;
    height = dot(inNormal, CameraPositionInObject);
}
#else
void main() {
    // Planes lie over each other in many layers: here every operation counts.
    float before = pow(min(dot(aside, aside), 1.0), 3.0 * _ClipPower);
    float facing = pow(height * height / dot(way, way), 0.5 * _FadePower);
    vec4 colour = Faded(vec4(texture(_MainTex, uv).rgb * _Color.rgb * (0.16 * facing * before), 1));
    outColor = vec4(colour.rgb * colour.a, 0);
}
#endif
