/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_Mark": "int 1",
     "_DepthTest": "int 0",
     "_Reach": "float 1.2",
     "_HalfAxes": "vector 1 1 1 0",
     "_Air": "float 1",
     "_Opening": "vector 0 0 0 0" },
  "passes": [{"blend": ["zero", "one", "zero", "one"], "depthTest": "_DepthTest", "depthWrite": false, "cull": "front",
              "stencil": {"reference": "_Mark", "compare": "always", "pass": "replace"}}] }*/
#include "Engine.glsl"
// Marks where the globe of an opened body, its air and its rings may be seen: a sphere around all of
// it, but for the pixels whose line of sight enters the body through the opening. No colour, no depth.

VARYING vec3 place;

#ifdef VERTEX
void main() {
    place = inPosition * _HalfAxes.xyz * _Reach;
    gl_Position = ObjectToClip(place);
}
#else
#include "Sky/Opening.glsl"

void main() {
    vec3 eye = CameraPositionInObject / _HalfAxes.xyz;
    vec3 ray = normalize(place / _HalfAxes.xyz - eye);
    vec3 nearest = eye - ray * dot(eye, ray);
    float height = dot(nearest, nearest);
    vec3 entry = nearest - ray * sqrt(max(0.0, 1.0 - height));
    if (height < _Air * _Air && DepthInOpening(entry * _HalfAxes.xyz) > 0.0)
        discard;
    outColor = vec4(0);
}
#endif
