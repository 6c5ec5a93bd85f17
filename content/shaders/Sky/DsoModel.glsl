/*{ "queue": 1002,
  "properties": {
     "mvp1": "matrix",
     "_Rotation": "matrix",
     "_Scale": "float 18",
     "_MinScale": "float 1",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "oneMinusSrcAlpha", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// A galaxy or a globular cluster of soft clouds, dust and stars. Each is a square that faces the
// camera; the mesh holds for each corner:
//   colour         the light of a cloud that is seen from above; alpha: how much it hides
//   normal         of a cloud the radius in the x-z plane and along y; of a star x alone, its share
//                  of "_Scale"; z is 0 for a cloud, 1 for one of a spiral's middle, 2 for a star
//   texture        the corner, from −1 to 1
//
// Dust must hide what is behind it, and nothing here sorts. So the mesh begins with what is lowest,
// and each cloud has its mirror image on the other side of the plane y = 0: seen from below, they
// are drawn upside down.

VARYING vec2 corner;
VARYING vec4 light;

#ifdef VERTEX
const float Middle = 1.0, Star = 2.0;
const float EdgeHides = 0.1;  // "_Color" fades light and dust; dust is whole from this opacity on
const float LeastTilt = 0.2;  // below which "_Color" goes on as it is

void main() {
    corner = inUv;
    vec3 up = _Rotation[1].xyz;  // From here on in the frame of the camera: z leads away from it
    vec3 towards = normalize(CameraPositionInObject);
    float above = towards.y < 0.0 ? -1.0 : 1.0;
    vec3 position = inPosition * vec3(1, above, 1);
    light = vec4(inColor.rgb * _Color.rgb * _Color.a, min(_Color.a / EdgeHides, 1.0));

    if (inNormal.z == Star) {
        float radius = _Scale * inNormal.x;
        // What would be smaller than a pixel gets darker instead.
        float share = min(radius / _MinScale, 1.0);
        light.rgb *= share * share;
        light.a = 0.0;
        gl_Position = StarCorner(inPosition, inUv, max(radius, _MinScale));
        return;
    }
    float width = inNormal.x, height = inNormal.y;
    float tilt = abs(towards.y);
    float across = sqrt(mix(height * height, width * width, tilt * tilt));
    float depth = width / across;  // One looks through more of it than from above.
    // "_Color" pales galaxies whose disc is seen from the edge: for their middle that is wrong, and
    // for the disc not enough at the last.
    if (inNormal.z == Middle)
        light.rgb *= depth / max(tilt, LeastTilt);
    else
        light.rgb *= depth * pow(clamp(tilt / LeastTilt, 0.35, 1.0), 1.0 - height / width);
    light.a *= 1.0 - pow(1.0 - inColor.a, depth);
    vec2 axis = length(up.xy) > 1e-3 ? normalize(up.xy) : vec2(0, 1);
    vec2 reach = axis * (inUv.y * across) + vec2(axis.y, -axis.x) * (inUv.x * width);
    gl_Position = ObjectToClip(position + vec3(reach, 0) * mat3(_Rotation));
}
#else
void main() {
    float inside = max(1.0 - dot(corner, corner), 0.0);
    outColor = light * (inside * inside);
}
#endif
