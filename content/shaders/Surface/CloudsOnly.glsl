/*{ "queue": 2001,
  "properties": {
     "_StencilInteriorComp": "int 6",
     "_CloudsTex": "texture black",
     "_ColorHD": "color 1 1 1 1",
     "_ShadowIntensityHD": "vector 0.2 0.8 0 0",
     "_OpacityOfGlobe": "float 1" },
  "passes": [{"blend": "alpha", "depthWrite": false, "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// A layer of clouds over a globe made of tiles. It drifts, so its frame is turned against the globe's.

VARYING vec2 onFace;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    onFace = inUv;
    normal = inNormal;
}
#else
void main() {
    vec2 side = vec2(textureSize(_CloudsTex, 0));
    float clouds = texture(_CloudsTex, (ScaleAndOffset(onFace, _CloudsTex_ST) * (side - 1.0) + 0.5) / side).r;
    float night = _ShadowIntensityHD.x;
    float sun = max(0.0, dot(NormalToWorld(normal), LightDirection));
    outColor = vec4(vec3(0.95 * (night + (1.0 - night) * pow(sun, 0.6))), clouds * _ColorHD.a * _OpacityOfGlobe);
}
#endif
