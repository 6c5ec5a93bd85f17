/*{ "queue": 2000,
  "properties": {
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_LightDir": "vector 0 0 0 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "additive", "depthWrite": false, "cull": "front"}] }*/
#include "Engine.glsl"
// The haze around a comet's nucleus. It thins out with the square of the distance, so what a line of
// sight gathers is known exactly, from within as well. Dust streams out where the Sun shines.
#include "Sky/Layer.glsl"

const float Reach = 14.0;  // In radii of the nucleus

VARYING vec3 place;

#ifdef VERTEX
void main() {
    place = normalize(inPosition) * Reach * 1.05;  // The ball's flat faces cut nothing off.
    gl_Position = ObjectToClip(place);
}
#else
const vec4 Jets[6] = vec4[](  // Direction in the body's frame, and how narrow
    vec4(0.93, 0.31, 0.20, 60), vec4(-0.55, 0.43, 0.72, 30), vec4(0.36, -0.60, 0.71, 90),
    vec4(-0.83, -0.38, -0.41, 50), vec4(0.27, 0.70, -0.66, 40), vec4(0.62, -0.24, -0.75, 110));

void main() {
    vec3 eye = CameraPositionInObject, ray = normalize(place - eye);
    float way = -dot(eye, ray);  // To where the line of sight passes nearest to the nucleus
    float r = max(length(eye + ray * way), 0.75);
    vec3 outwards = normalize(eye + ray * max(way, 0.0));
    float column = (0.5 + atan(way / r) / 3.14159) / r;

    float dust = 0.0;
    for (int i = 0; i < 6; ++i) {
        vec3 jet = Jets[i].xyz;
        vec3 seen = jet - ray * dot(jet, ray);
        float size = length(seen);
        float aside = 1.0 - dot(outwards, seen) / max(size, 1e-3);
        dust += exp(-Jets[i].w * aside) * size * smoothstep(-0.1, 0.5, dot(jet, _LightDir.xyz));
    }
    float day = smoothstep(-0.9, 1.0, dot(outwards, _LightDir.xyz));
    float edge = clamp(1.0 - r / Reach, 0.0, 1.0);
    vec3 haze = vec3(0.62, 0.78, 1.0) * 0.22 + vec3(1.0, 0.93, 0.82) * (0.4 * day * day + 0.5 * dust);
    float against = max(0.0, dot(ray, _LightDir.xyz));  // Dust shines most before the Sun.
    vec3 light = haze * column * edge * edge * (1.0 + 2.5 * pow(against, 6.0));
    vec4 colour = Faded(vec4(light / (1.0 + 0.8 * light), 1));  // The densest jets aren't plain white.
    outColor = vec4(colour.rgb * colour.a, 1);
}
#endif
