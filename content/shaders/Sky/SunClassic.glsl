/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_DetailLTex": "texture grey",
     "_DetailRTex": "texture grey",
     "_LightTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_AAFactor": "float 3" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The plain Sun: two maps that drift against each other, coloured by a gradient.
#include "Sky/Layer.glsl"
#include "Sky/FarSun.glsl"

VARYING vec2 uv;
VARYING vec3 place;
VARYING vec3 normal;

#ifdef VERTEX
void main() {
    place = FromFar(inPosition);
    gl_Position = ObjectToClip(place);
    uv = inUv;
    normal = inNormal;
}
#else
// `dx` and `dy` are the differences of `at` to the next pixels: inside a branch the card can't take them.
float Grains(vec2 at, vec2 dx, vec2 dy) {
    const vec2 Fine = vec2(8.0, 4.0), Wide = vec2(2.0, 1.0);
    float left = textureGrad(_DetailLTex, at * Fine + _DetailLTex_ST.zw, dx * Fine, dy * Fine).r;
    float right = textureGrad(_DetailRTex, at * Fine + _DetailRTex_ST.zw, dx * Fine, dy * Fine).r;
    float wide = textureGrad(_DetailLTex, at * Wide + 0.25 * _DetailLTex_ST.zw, dx * Wide, dy * Wide).r;
    return 1.5 * left * right + 0.3 * wide;
}

void main() {
    vec3 up = normalize(normal);
    float facing = max(0.0, dot(up, normalize(CameraPositionInObject - place)));
    // At the poles the maps run together into rays: there they lie flat.
    float atPole = 1.0 - smoothstep(0.4, 0.7, length(up.xz));
    vec2 onPole = up.xz * vec2(0.16, 0.32);
    vec2 poleX = dFdx(onPole), poleY = dFdy(onPole);
    float grains = Grains(uv, dFdx(uv), dFdy(uv));
    if (atPole > 0.0)
        grains = mix(grains, Grains(onPole, poleX, poleY), atPole);
    float heat = (0.55 * grains + 0.42) * (0.3 + 0.7 * pow(facing, 0.6));
    // Smaller levels of the gradient mix its ends.
    vec3 colour = textureLod(_LightTex, vec2(clamp(heat, 0.01, 0.99), 0.5), 0.0).rgb;
    colour = mix(colour, vec3(1.0, 0.93, 0.74), farness);
    float edge = mix(clamp(3.0 * facing * _AAFactor, 0.0, 1.0), smoothstep(0.0, 0.9, facing), farness);
    outColor = Faded(vec4(colour, _Color.a * edge));
}
#endif
