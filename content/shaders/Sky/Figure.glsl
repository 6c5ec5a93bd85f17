/*{ "queue": 1001,
  "properties": { "_Color": "color 1 1 1 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// Ribbons in the sky. The normal leads from the ribbon's middle to the vertex; the first texture
// coordinate is how much of the line is to be seen here, the second one the side, −1 or 1.
//
// On small screens a ribbon is narrower than a pixel. It is drawn wider then, and paler.

#ifdef VERTEX
noperspective out vec2 place;  // How much is to be seen, and pixels from the middle
flat out float halfWidth;
#else
noperspective in vec2 place;
flat in float halfWidth;
#endif

#ifdef VERTEX
void main() {
    vec4 middle = ObjectToClip(inPosition - inNormal), edge = ObjectToClip(inPosition);
    gl_Position = edge;
    place = vec2(0);
    halfWidth = 0.0;
    if (min(middle.w, edge.w) <= 0.0)  // Behind the camera
        return;
    vec2 halfSize = 0.5 * TargetSize.xy;
    vec2 way = (edge.xy / edge.w - middle.xy / middle.w) * halfSize;
    halfWidth = length(way);
    float reach = halfWidth + 1.0;
    gl_Position = middle;
    gl_Position.xy += way / max(halfWidth, 1e-6) * reach / halfSize * middle.w;
    place = vec2(inUv.x, inUv.y * reach);
}
#else
void main() {
    float cover = clamp(halfWidth + 0.5 - abs(place.y), 0.0, 1.0);
    outColor = vec4(_Color.rgb * (_Color.a * cover * clamp(place.x, 0.0, 1.0)), 0);
}
#endif
