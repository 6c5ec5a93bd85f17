/*{ "queue": 1000,
  "properties": {
     "mvp1": "matrix",
     "_CameraPos": "vector",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_Alpha": "float 1",
     "_Scale": "float 1",
     "_MinRadius": "float 4",
     "_MaxRadius": "float 32",
     "_IntTime": "float",
     "_FracTime": "float" },
  "keywords": ["TWINKLE_ON", "TWINKLE_OFF"],
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}],
  "warm": [["TWINKLE_ON"], ["TWINKLE_OFF"]] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// Stars that each have a size of their own: it is the length of the second texture coordinates.

VARYING vec2 cell;
VARYING vec3 light;

#ifdef VERTEX
float Chance(float star, float second) {
    return fract(sin(star * 12.9898 + second * 78.233) * 43758.5453);
}

float Twinkle(vec3 position) {
    float star = fract(dot(normalize(position), vec3(317.7, 491.3, 871.9)));
    float t = smoothstep(0.0, 1.0, _FracTime);
    return 0.88 + 0.24 * mix(Chance(star, _IntTime), Chance(star, _IntTime + 1.0), t);
}

void main() {
    float size = abs(inUv2.x);
    if (size == 0.0) {  // Taken out of the field
        gl_Position = Nowhere;
        return;
    }
    float radius = size * _Scale * SizeFrom(_CameraPos.xyz, inPosition);
    // What would be smaller than a pixel gets darker instead.
    float share = min(radius / _MinRadius, 1.0);
    light = _Color.rgb * (_Color.a * _Alpha * share * share);
#ifdef TWINKLE_ON
    light *= Twinkle(inPosition);
#endif
    cell = inUv;
    gl_Position = StarCorner(inPosition, sign(inUv2), clamp(radius, _MinRadius, _MaxRadius));
}
#else
void main() {
    outColor = vec4(max(texture(_MainTex, cell).rgb * light, 0.0), 0);
}
#endif
