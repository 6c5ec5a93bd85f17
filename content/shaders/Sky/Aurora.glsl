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
void main() {
    float broad = texture(_MainTex, vec2(uv.x + 0.0015 * SceneTime, 0.01 * SceneTime)).r;
    float fine = texture(_MainTex, vec2(3.0 * uv.x - 0.003 * SceneTime, 0.5 + 0.02 * SceneTime)).r;
    float light = smoothstep(0.3, 0.7, broad);
    vec3 colour = vec3(0.25, 1.0, 0.45);
    if (uv.y < 1.5) {
        // Curtains: the longer the view's way through them, the brighter.
        vec3 across = normalize(cross(dFdx(place), dFdy(place)));
        float facing = abs(dot(across, normalize(CameraPositionInObject - place)));
        light *= (0.25 + 0.75 * smoothstep(0.3, 0.75, fine)) * min(0.5 / max(facing, 0.01), 2.5);
        light *= smoothstep(0.0, 0.06, uv.y) * exp(-3.2 * uv.y) * smoothstep(1.0, 0.8, uv.y);
        colour = mix(colour, vec3(0.75, 0.18, 0.55), smoothstep(0.15, 0.75, uv.y));
    } else {
        float aside = (uv.y - 2.5) * 2.0;
        light *= 0.22 * exp(-6.0 * aside * aside) * (0.6 + 0.4 * fine) * smoothstep(1.0, 0.8, abs(aside));
    }
    float towardsSun = dot(NormalToWorld(normalize(place)), LightDirection);
    light *= smoothstep(0.05, -0.15, towardsSun);
    outColor = vec4(max(colour * light * _Opacity, 0.0), 0);
}
#endif
