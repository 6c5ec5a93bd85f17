/*{ "queue": 8500,
  "properties": {
     "mvp1": "matrix",
     "_LastVisible": "int",
     "_LineWidth": "float 40",
     "_LineColor": "color 0.62 0.78 1 1" },
  "passes": [{"blend": "additive", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// A comet's tail. Quad j belongs to point j; the last one is the comet, where the tail is narrow and
// bright. At point 0 it is wide and gone.

noperspective VARYING float toComet;  // 0 at the end of the tail, 1 at the comet

#ifdef VERTEX
float WidthAt(float place) {
    return _LineWidth * mix(1.0, 0.1, place);
}

void main() {
    int j = int(round(inTangent.w));
    gl_Position = NoLine;
    linePlace = lineShape = vec2(0);
    toComet = 0.0;
    if (j >= _LastVisible)
        return;
    float place = (float(j) + (inUv.x > 0.0 ? 1.0 : 0.0)) / float(_LastVisible);
    LinePiece piece = LinePiece(inPosition, inTangent.xyz, vec3(0));
    float along;
    gl_Position = LineCorner(piece, inUv, WidthAt(place), along);
    toComet = (float(j) + along) / float(_LastVisible);
}
#else
void main() {
    float across = abs(linePlace.y) / (0.5 * _LineWidth * mix(1.0, 0.1, toComet));
    float haze = exp(-3.5 * across * across) * clamp(1.0 - across, 0.0, 1.0);
    float shade = toComet * (0.7 + 0.8 * toComet);
    outColor = vec4(_LineColor.rgb * _LineColor.a * haze * shade, 1);
}
#endif
