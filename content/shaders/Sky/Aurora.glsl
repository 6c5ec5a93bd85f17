/*{ "queue": 3003,
  "properties": {
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_MainTex": "texture grey" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// Curtains of polar light: green below, violet above, nothing by day.

VARYING vec2 uv;  // Along the strip, upwards
VARYING vec3 place;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    uv = inUv;
    place = inPosition;
}
#else
const float Turn = 6.2831853;

// An arc of light as seen from above: sharp towards the equator, fading slowly towards the pole.
float Arc(float aside, float middle, float width) {
    float away = (aside - middle) / width;
    return exp(-away * away * (away > 0.0 ? 6.0 : 1.0));
}

void main() {
    float broad = texture(_MainTex, vec2(uv.x + 0.0015 * SceneTime, 0.01 * SceneTime)).r;
    float fine = texture(_MainTex, vec2(3.0 * uv.x - 0.003 * SceneTime, 0.5 + 0.02 * SceneTime)).r;
    float light;
    vec3 colour = vec3(0.25, 1.0, 0.45);
    if (uv.y < 1.5) {
        // Curtains stand upright: they are seen where one looks at them from the side.
        vec3 across = normalize(cross(dFdx(place), dFdy(place)));
        float facing = abs(dot(across, normalize(CameraPositionInObject - place)));
        light = (0.12 + 0.5 * smoothstep(0.25, 0.7, broad)) * (0.3 + 0.7 * smoothstep(0.3, 0.75, fine));
        light *= smoothstep(0.3, 0.8, facing);
        light *= smoothstep(0.0, 0.06, uv.y) * exp(-3.2 * uv.y) * smoothstep(1.0, 0.8, uv.y);
        colour = mix(colour, vec3(0.75, 0.18, 0.55), smoothstep(0.15, 0.75, uv.y));
    } else {
        // The same light from above: a soft band with folded arcs in it.
        float aside = (uv.y - 2.5) * 2.0;
        float a = Turn * uv.x, t = 0.05 * SceneTime;
        float fold = 0.10 * sin(5.0 * a + t) + 0.06 * sin(14.0 * a - 1.7 * t) +
                     0.035 * sin(37.0 * a + 2.9 * t);
        float arcs = Arc(aside, 0.30 + fold, 0.16) * (0.3 + 0.9 * smoothstep(0.25, 0.75, fine)) +
                     0.7 * Arc(aside, -0.12 - 0.8 * fold, 0.13) * smoothstep(0.3, 0.8, broad);
        light = 0.16 * exp(-5.0 * aside * aside) + 0.5 * arcs;
        light *= (0.35 + 0.65 * smoothstep(0.25, 0.65, broad)) * smoothstep(1.0, 0.7, abs(aside));
    }
    float towardsSun = dot(NormalToWorld(normalize(place)), LightDirection);
    light *= smoothstep(0.0, -0.2, towardsSun);
    outColor = vec4(max(colour * light * _Opacity, 0.0), 0);
}
#endif
