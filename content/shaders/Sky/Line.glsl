/*{ "queue": 9000,
  "properties": {
     "mvp1": "matrix",
     "_From": "int",
     "_FirstVisible": "int",
     "_LastVisible": "int",
     "_FromPoint": "vector",
     "_FirstPoint": "vector",
     "_LastPoint": "vector",
     "_Cycle": "int",
     "_LineWidth": "float 1.6",
     "_DotWidth": "float 3",
     "_LineColor": "color 1 1 1 1",
     "_DotColor": "color 1 1 1 1" },
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// The way of an object: solid behind it, dotted ahead. Quad j belongs to sample j; the normal is the
// sample before, the tangent the one after and the number. The object is at _FromPoint, between the
// samples _From and _From + 1, and the line is bent there.

VARYING float shade;
flat VARYING int dots;  // On this piece; 0: a solid line

#ifdef VERTEX
const float DotSpacing = 3.5;  // Dot widths

// On short pieces only every 2nd, 4th … has a dot; −1 is none.
int DotsOn(float pixels, int number) {
    float spacing = DotSpacing * _DotWidth;
    if (pixels > 0.75 * spacing)
        return int(round(pixels / spacing));
    int every = 1 << int(clamp(round(log2(spacing / max(pixels, 1e-3))), 0.0, 12.0));
    return number % every == 0 ? 1 : -1;
}

void main() {
    int j = int(round(inTangent.w));
    gl_Position = NoLine;
    linePlace = lineShape = vec2(0);
    shade = 0.0;
    dots = 0;
    if (j < _FirstVisible || j > _LastVisible)
        return;
    vec3 from = inPosition, to = inTangent.xyz;
    bool isRing = _Cycle == 1, isDotted = !isRing && j > _From;
    if (isRing) {
        if (j == _LastVisible)
            to = _FirstPoint.xyz;
    } else if (j == _From) {
        to = _FromPoint.xyz;
    } else if (isDotted) {
        from = j == _From + 1 ? _FromPoint.xyz : inNormal;
        to = inPosition;
    }
    LinePiece piece = BentPiece(from, to, inNormal, inPosition, inTangent.xyz);
    float along;
    gl_Position = LineCorner(piece, inUv, isDotted ? _DotWidth : _LineWidth, along);
    if (isDotted)
        dots = DotsOn(lineShape.x, j);
    // Both parts fade away from the object.
    float fade = isDotted ? (float(_LastVisible - j) + 1.0) / float(_LastVisible - _From)
                          : (float(j - _FirstVisible) + along) / float(_From - _FirstVisible + 1);
    shade = isRing ? 1.0 : sqrt(clamp(fade, 0.0, 1.0));
}
#else
void main() {
    if (dots == 0) {
        outColor = vec4(_LineColor.rgb, _LineColor.a * shade * LineCover(_LineWidth));
        return;
    }
    if (dots < 0)
        discard;
    float spacing = lineShape.x / float(dots);
    float fromDot = (fract(linePlace.x / spacing) - 0.5) * spacing;
    float radius = length(vec2(fromDot, FromLine()));
    float cover = clamp(0.5 * _DotWidth + 0.5 - radius, 0.0, 1.0);
    outColor = vec4(_DotColor.rgb, _DotColor.a * shade * cover);
}
#endif
