/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_Strength": "float 1",
     "_LineWidth": "float 1.8",
     "_Color": "color 1 0.96 0.88 0.8" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// A thin light line where the globe of an opened body ends. It hides the steps of that edge.
#include "Sky/Layer.glsl"

#ifdef VERTEX
void main() {
    linePlace = lineShape = vec2(0);
    LinePiece piece = LinePiece(inPosition, inTangent.xyz, vec3(0));
    float along;
    gl_Position = inTangent.w < -0.5 ? NoLine : LineCorner(piece, inUv, _LineWidth, along);
    // The globe's edge is just as near. Depth falls with the distance, from 1.
    gl_Position.z *= 1.0 + 0.012 / length(CameraPositionInObject);
}
#else
void main() {
    outColor = Faded(vec4(_Color.rgb, _Color.a * _Strength * LineCover(_LineWidth)));
}
#endif
