// Spreads the piece of a line between two points on the screen: as wide at any distance, bent like
// the whole line, cut where it passes behind the camera. Include it after Engine.glsl.
//
// A vertex stands at a corner (x along, y across, each −1 or 1) of the piece's rectangle, which is
// one pixel wider than the line on both sides for a soft edge.

#ifdef VERTEX
noperspective out vec2 linePlace;  // Pixels along the piece from its beginning, and across
flat out vec2 lineShape;           // Length of the piece, and how far its middle is bent aside
#else
noperspective in vec2 linePlace;
flat in vec2 lineShape;
#endif

#ifdef VERTEX
float linePart = 1.0;  // Share of the piece that isn't cut off

const vec4 NoLine = vec4(0, 0, -2, 1);

struct LinePiece {
    vec3 from, to;
    vec3 bend;  // From the middle between both to the line's middle
};

vec3 PlaceOn(LinePiece piece, float along) {
    return mix(piece.from, piece.to, along) + 4.0 * along * (1.0 - along) * piece.bend;
}

// A piece of a line that runs through three points, which say how it is curved. Sharp corners stay.
LinePiece BentPiece(vec3 from, vec3 to, vec3 before, vec3 point, vec3 after) {
    vec3 a = point - before, b = after - point;
    float lengthA = length(a), lengthB = length(b), pieceLength = distance(from, to);
    LinePiece piece = LinePiece(from, to, vec3(0));
    if (lengthA > 0.0 && lengthB > 0.0) {
        vec3 turn = b / lengthB - a / lengthA;
        float share = pieceLength / (lengthA + lengthB);
        if (dot(turn, turn) < 0.3)
            piece.bend = -0.25 * share * pieceLength * turn;
    }
    return piece;
}

// Keeps the part of a piece, from x to y, where a value that changes evenly is above 0.
vec2 KeepPositive(vec2 part, float atBegin, float atEnd) {
    if (atBegin < 0.0 && atEnd < 0.0)
        return vec2(1, 0);
    if (atBegin < 0.0)
        part.x = max(part.x, atBegin / (atBegin - atEnd));
    else if (atEnd < 0.0)
        part.y = min(part.y, atBegin / (atBegin - atEnd));
    return part;
}

// What lies before the camera, and not too far beside the picture: numbers stay exact.
vec2 VisiblePart(vec4 a, vec4 b) {
    const float Beside = 1.5;  // Half widths of the picture
    // With depth from 1 near the camera to 0, w − z is the distance from the near plane.
    vec2 part = KeepPositive(vec2(0, 1), a.w - a.z, b.w - b.z);
    part = KeepPositive(part, Beside * a.w - a.x, Beside * b.w - b.x);
    part = KeepPositive(part, Beside * a.w + a.x, Beside * b.w + b.x);
    part = KeepPositive(part, Beside * a.w - a.y, Beside * b.w - b.y);
    return KeepPositive(part, Beside * a.w + a.y, Beside * b.w + b.y);
}

// `along` says where on the piece this end lies, 0 to 1.
vec4 LineCorner(LinePiece piece, vec2 corner, float width, out float along) {
    linePlace = lineShape = vec2(0);
    along = 0.0;
    vec4 a = ObjectToClip(piece.from), b = ObjectToClip(piece.to);
    vec2 part = VisiblePart(a, b);
    if (!(part.x < part.y))
        return NoLine;
    linePart = part.y - part.x;
    vec4 begin = part.x > 0.0 ? ObjectToClip(PlaceOn(piece, part.x)) : a;
    vec4 end = part.y < 1.0 ? ObjectToClip(PlaceOn(piece, part.y)) : b;
    vec4 middle = ObjectToClip(PlaceOn(piece, 0.5 * (part.x + part.y)));
    if (!(min(begin.w - begin.z, min(end.w - end.z, middle.w - middle.z)) >= 0.0)) {
        begin = mix(a, b, part.x);
        end = mix(a, b, part.y);
        middle = 0.5 * (begin + end);
    }
    vec2 halfSize = 0.5 * TargetSize.xy;
    vec2 start = begin.xy / begin.w;
    vec2 way = (end.xy / end.w - start) * halfSize;
    float pixels = length(way);
    if (!(pixels > 1e-4))
        return NoLine;
    vec2 side = vec2(-way.y, way.x) / pixels;
    float bend = dot((middle.xy / middle.w - start) * halfSize, side);
    float across = corner.y * (0.5 * width + 1.0) +
                   (corner.y > 0.0 ? max(bend, 0.0) : min(bend, 0.0));
    bool isEnd = corner.x > 0.0;
    // Cut at a right angle to the curve, not to the piece, so that the next piece fits without a notch.
    float aslant = across * (isEnd ? 4.0 : -4.0) * bend / pixels;
    vec4 place = isEnd ? end : begin;
    place.xy += (side * across + way / pixels * aslant) / halfSize * place.w;
    along = (isEnd ? part.y : part.x) + linePart * aslant / pixels;
    linePlace = vec2((isEnd ? pixels : 0.0) + aslant, across);
    lineShape = vec2(pixels, bend);
    return place;
}
#else
// Pixels from the line's middle.
float FromLine() {
    float along = linePlace.x / lineShape.x;
    float slope = 4.0 * lineShape.y * (1.0 - 2.0 * along) / lineShape.x;
    float middle = 4.0 * lineShape.y * along * (1.0 - along);
    return (linePlace.y - middle) * inversesqrt(1.0 + slope * slope);
}

// How much of its pixel the line covers.
float LineCover(float width) {
    return clamp(0.5 * width + 0.5 - abs(FromLine()), 0.0, 1.0);
}
#endif
