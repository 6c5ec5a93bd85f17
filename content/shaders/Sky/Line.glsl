/*{ "queue": 9000,
  "properties": {
     "_From": "int",
     "_FirstVisible": "int",
     "_LastVisible": "int",
     "_FromPoint": "vector",
     "_FromWay": "float",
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
//
// Dots stand at equal distances from the object, 2^n units apart. Where they would come too close to
// one another, every second one fades out: nothing jumps when people zoom or samples change.

VARYING float shade;
VARYING float way;              // From the object, in units
flat VARYING vec2 dotSpacing;  // Units between dots, and pixels a unit; 0: a solid line

#ifdef VERTEX
void main() {
    int j = int(round(inTangent.w));
    gl_Position = NoLine;
    linePlace = lineShape = dotSpacing = vec2(0);
    shade = way = 0.0;
    if (j < _FirstVisible || j > _LastVisible)
        return;
    vec3 from = inPosition, to = inTangent.xyz;
    bool isRing = _Cycle == 1, isDotted = !isRing && j > _From;
    vec2 ways = inUv2 - _FromWay;
    if (isRing) {
        if (j == _LastVisible)
            to = _FirstPoint.xyz;
    } else if (j == _From) {
        to = _FromPoint.xyz;
    } else if (isDotted) {
        from = inNormal;
        to = inPosition;
        if (j == _From + 1) {
            from = _FromPoint.xyz;
            ways.x = 0.0;
        }
    }
    LinePiece piece = BentPiece(from, to, inNormal, inPosition, inTangent.xyz);
    float along;
    gl_Position = LineCorner(piece, inUv, isDotted ? _DotWidth : _LineWidth, along);
    way = mix(ways.x, ways.y, along);
    if (isDotted && lineShape.x > 0.0) {
        float pixelsPerUnit = lineShape.x / max((ways.y - ways.x) * linePart, 1e-20);
        dotSpacing = vec2(3.5 * _DotWidth / pixelsPerUnit, pixelsPerUnit);
    }
    // Both parts fade away from the object.
    float fade = isDotted ? (float(_LastVisible - j) + 1.0) / float(_LastVisible - _From)
                          : (float(j - _FirstVisible) + along) / float(_From - _FirstVisible + 1);
    shade = isRing ? 1.0 : sqrt(clamp(fade, 0.0, 1.0));
}
#else
// How much of its pixel the nearest dot covers.
float DotCover() {
    float level = log2(dotSpacing.x);
    float spacing = exp2(ceil(level) - 1.0);  // With the dots that fade
    float number = round(way / spacing);
    if (number < 1.0)  // The object itself stands there.
        return 0.0;
    float fromDot = (way - number * spacing) * dotSpacing.y;
    float cover = clamp(0.5 * _DotWidth + 0.5 - length(vec2(fromDot, FromLine())), 0.0, 1.0);
    bool isFading = mod(number, 2.0) > 0.5;
    return isFading ? cover * smoothstep(0.3, 0.7, ceil(level) - level) : cover;
}

void main() {
    outColor = dotSpacing.y == 0.0
                   ? vec4(_LineColor.rgb, _LineColor.a * shade * LineCover(_LineWidth))
                   : vec4(_DotColor.rgb, _DotColor.a * shade * DotCover());
}
#endif
