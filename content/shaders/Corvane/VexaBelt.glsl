/*{ "queue": 2000,
  "properties": {
     "_MainTex": "texture grey", "_HeightTex": "texture grey",
     "_Color": "color 1 1 1 1", "_Scale": "float 1", "_Age": "float" },
  "passes": [{"blend": "alpha", "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/Rock.glsl"
// Asteroids on circles around the node, lit from its origin. The positions hold their orbits.

VARYING vec2 cell;
VARYING vec4 tint;
VARYING vec3 toSun;
VARYING float turn;

#ifdef VERTEX
const float Pi = 3.14159265;

void main() {
    float angle = -(inPosition.x + inPosition.z * _Age);
    vec3 place = vec3(inPosition.y * sin(angle), inUv2.y, inPosition.y * cos(angle));
    turn = Pi * (inTangent.x + inTangent.y * _Age);
    vec2 corner = vec2(cos(turn) * inNormal.x + sin(turn) * inNormal.y,
                       sin(turn) * inNormal.x - cos(turn) * inNormal.y);
    // The screen's directions, as long as the node's scale makes them
    mat3 toObject = mat3(WorldToObject) * transpose(mat3(WorldToView));
    vec3 right = toObject[0] * _Scale, up = toObject[1] * _Scale;
    toSun = normalize(mat3(WorldToView) * mat3(ObjectToWorld) * -place);
    tint = inColor * _Color;
    cell = inUv;
    gl_Position = ObjectToClip(place + (right * corner.x + up * corner.y) * inUv2.x);
}
#else
void main() {
    outColor = LitRock(_MainTex, _HeightTex, cell, turn, toSun, 2.0) * tint;
    if (outColor.a < 0.3)
        discard;  // Else the empty corners would hide what lies behind them.
}
#endif
