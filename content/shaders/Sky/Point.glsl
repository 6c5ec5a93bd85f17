/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_Scale": "float 0.01",
     "_Haze": "float 0" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// A soft disc of constant size on the screen, with a haze around it if there is any.
#include "Sky/Layer.glsl"

VARYING vec2 corner;  // In radii of the disc

const float HazeRadius = 6.0;

#ifdef VERTEX
void main() {
    corner = (inUv * 2.0 - 1.0) * (_Haze > 0.0 ? HazeRadius : 1.0);
    vec4 centre = ObjectToClip(vec3(0));
    centre.xy += corner * _Scale * vec2(TargetSize.y / TargetSize.x, 1.0) * centre.w;
    // As deep as the body's front: while both are fading, its globe must not hide it.
    vec4 front = ObjectToClip(normalize(CameraPositionInObject) * 1.01);
    centre.z = front.z / front.w * centre.w;
    gl_Position = centre;
}
#else
void main() {
    float disc = 1.0 - smoothstep(0.55, 1.0, length(corner));
    float haze = _Haze * pow(max(0.0, 1.0 - length(corner) / HazeRadius), 3.0);
    vec4 colour = texture(_MainTex, clamp(corner * 0.5 + 0.5, 0.0, 1.0)) * _Color;
    colour.rgb = mix(vec3(0.7, 0.9, 0.95), colour.rgb, disc);
    outColor = Faded(vec4(colour.rgb, colour.a * max(disc, haze)));
}
#endif
