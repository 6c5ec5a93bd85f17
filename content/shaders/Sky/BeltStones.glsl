/*{ "queue": 1001,
  "properties": {
     "_MainTex": "texture grey", "_HeightTex": "texture grey",
     "_MeanRadius": "float 1", "_rVariance": "float", "_yVariance": "float",
     "_CameraPos": "vector", "_MeanDistance": "float 1",
     "_Year": "float", "_Alpha": "float 1" },
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/Belt.glsl"
#include "Sky/Rock.glsl"
// Asteroids that one passes close by.

VARYING vec2 cell;
VARYING vec4 tint;
VARYING vec3 toSun;
VARYING float turn;

#ifdef VERTEX
void main() {
    Asteroid a = PlaceAsteroid();
    float share = _Alpha * StoneShare(a);
    if (share <= 0.0) {
        gl_Position = Nowhere;
        return;
    }
    tint = vec4(inColor.rgb, share);
    cell = inTangent.zw;
    turn = inNormal.z * _Year;
    toSun = mat3(WorldToView) * normalize(-a.place);
    vec2 corner = inTangent.xy * 2.0 - 1.0;
    vec2 turned = vec2(cos(turn) * corner.x - sin(turn) * corner.y,
                       sin(turn) * corner.x + cos(turn) * corner.y);
    a.centre.xy += turned * a.pixels / 0.84 * 2.0 * TargetSize.zw * a.centre.w;
    gl_Position = a.centre;
}
#else
void main() {
    outColor = LitRock(_MainTex, _HeightTex, cell, turn, normalize(toSun), 2.0) * tint;
}
#endif
