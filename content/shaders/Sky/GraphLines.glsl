/*{ "queue": 1002,
  "properties": {
     "_BaseWidth": "float 1.5",
     "_SelectedWidth": "float 3",
     "_StarOffset": "float 4",
     "_StarFade": "float 40",
     "_CameraDir": "vector",
     "_Center": "vector",
     "_Radius": "float 1",
     "_InfoFade": "float 1",
     "_Alpha": "float 0.4",
     "_VisibilityTime": "float",
     "_SelectionTime": "float",
     "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/LineQuad.glsl"
// The lines of a constellation grow from star to star. The normal is the other end; the second
// texture coordinates say when the two stars light up.

VARYING float depthShade;
flat VARYING vec2 starTimes;

const float GlowReach = 2.5;  // In widths of the line

#ifdef VERTEX
void main() {
    linePlace = lineShape = vec2(0);
    starTimes = vec2(inUv2.x, max(inUv2.y, inUv2.x + 0.1));
    float along;
    gl_Position = LineCorner(LinePiece(inPosition, inNormal, vec3(0)), inUv,
                             _SelectionTime > 0.0 ? GlowReach * _SelectedWidth : _BaseWidth, along);
    // Where the figure is seen in depth, its far side is fainter.
    vec3 place = mix(inPosition, inNormal, along) - _Center.xyz;
    float depth = dot(place, _CameraDir.xyz) / max(_Radius, 1e-3);
    depthShade = mix(clamp(0.6 - 0.4 * depth, 0.2, 1.0), 1.0, _InfoFade);
}
#else
// How far the line has grown at that time, in pixels from its beginning.
float Head(float time) {
    return clamp((time - starTimes.x) / (starTimes.y - starTimes.x), 0.0, 1.0) * lineShape.x;
}

void main() {
    float pixels = lineShape.x, at = linePlace.x;
    const float Soft = 12.0;  // Pixels before the head
    float grown = clamp((Head(_VisibilityTime) - at) / Soft + 1.0, 0.0, 1.0) *
                  step(starTimes.x, _VisibilityTime);
    float chosen = clamp((Head(_SelectionTime) - at) / Soft + 1.0, 0.0, 1.0) *
                   step(starTimes.x, _SelectionTime);
    // Stars stay free, and lines are palest beside them.
    float fromStar = min(at, pixels - at) - _StarOffset;
    float ends = smoothstep(0.0, min(_StarFade, 0.35 * pixels), fromStar);
    // A selected figure shines: its lines keep their thin core within a soft glow.
    float fromLine = FromLine() / _SelectedWidth;
    const vec3 Glow = vec3(0.25, 0.38, 0.65);
    vec3 light = vec3(LineCover(_BaseWidth) * max(grown, chosen)) +
                 Glow * (chosen * exp(-2.5 * fromLine * fromLine));
    outColor = vec4(_Color.rgb * light * (_Alpha * ends * depthShade), 0);
}
#endif
