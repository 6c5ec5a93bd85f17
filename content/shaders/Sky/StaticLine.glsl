/*{ "queue": 9000,
  "properties": {
     "_LineWidth": "float 2",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// A fixed line whose pieces have the colour of their first point. Each quad goes to the next point; a
// tangent with w = −1 marks the last one of an open line.

VARYING vec4 colour;

#ifdef VERTEX
void main() {
    colour = inColor * _Color;
    linePlace = lineShape = vec2(0);
    LinePiece piece = LinePiece(inPosition, inTangent.xyz, vec3(0));
    float along;
    gl_Position = inTangent.w < -0.5 ? NoLine : LineCorner(piece, inUv, _LineWidth, along);
}
#else
void main() {
    outColor = vec4(colour.rgb, colour.a * LineCover(_LineWidth));
}
#endif
