/*{ "queue": 8500,
  "properties": {
     "mvp1": "matrix",
     "_LastVisible": "int",
     "_LineWidth": "float 40",
     "_LineColor": "color 0.62 0.78 1 1",
     "_Opening": "float 0",
     "_Lag": "vector 0 0 0 0" },
  "passes": [{"blend": "additive", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// A tail. Quad j belongs to point j; the last one is the body itself, in the origin, where the tail is
// narrow and bright. That of a comet opens like a fan: blue gas runs straight away from the Sun, yellowish
// dust falls behind along the orbit.

noperspective VARYING float toBody;  // 0 at the end of the tail, 1 at the body
noperspective VARYING float gasWidth;   // Pixels, like the next
noperspective VARYING float dustAside;  // Of the dust's middle

#ifdef VERTEX
vec2 OnScreen(vec3 at) {
    vec4 place = ObjectToClip(at);
    return place.xy / max(place.w, 1e-6) * 0.5 * TargetSize.xy;
}

void main() {
    int j = int(round(inTangent.w));
    gl_Position = NoLine;
    linePlace = lineShape = vec2(0);
    toBody = dustAside = 0.0;
    gasWidth = 1.0;
    if (j >= _LastVisible)
        return;
    LinePiece piece = LinePiece(inPosition, inTangent.xyz, vec3(0));
    bool isEnd = inUv.x > 0.0;
    vec3 at = isEnd ? inTangent.xyz : inPosition;
    float place = (float(j) + (isEnd ? 1.0 : 0.0)) / float(_LastVisible);

    // So wide that no end of a piece is seen that lies beside the picture.
    float most = 0.12 * min(TargetSize.x, TargetSize.y);
    vec2 lag = OnScreen(at + _Lag.xyz * length(at) * (1.0 - place)) - OnScreen(at);
    vec2 way = OnScreen(inTangent.xyz) - OnScreen(inPosition);
    dustAside = clamp(dot(lag, vec2(-way.y, way.x)) / max(length(way), 1e-3), -2.5 * most, 2.5 * most);
    gasWidth = min(max(_LineWidth * mix(1.0, 0.1, place), _Opening * length(OnScreen(at) - OnScreen(vec3(0)))), most);
    float along;
    gl_Position = LineCorner(piece, inUv, 3.0 * (gasWidth + max(0.0, inUv.y * dustAside)), along);
    toBody = (float(j) + along) / float(_LastVisible);
}
#else
// Like a bell curve, but it ends, and costs less.
float Bell(float aside) {
    float inside = max(0.0, 1.0 - aside * aside);
    return inside * inside * inside;
}

void main() {
    vec3 light = _LineColor.rgb * Bell(linePlace.y / (0.6 * gasWidth));
    if (_Opening > 0.0)
        light += vec3(0.85, 0.76, 0.62) * Bell((linePlace.y - dustAside) / (1.5 * gasWidth + 0.5 * abs(dustAside)));
    // From near, the light is spread over much of the picture.
    float thin = 1.0 / (1.0 + 0.3 * _Opening * gasWidth);
    outColor = vec4(light * _LineColor.a * thin * toBody * (0.2 + 0.8 * toBody), 1);
}
#endif
