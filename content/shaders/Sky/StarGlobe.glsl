/*{ "queue": 2000,
  "properties": {
     "mvp1": "matrix",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "_StencilInteriorComp": "int 6",
     "_MainTex": "texture grey",
     "_DetailTex": "texture grey",
     "_FlowTex": "texture grey",
     "_ActivityTex": "texture black",
     "_FlowActivityTex": "texture grey",
     "_Power": "float 3",
     "_Density": "float 10",
     "_DetailColor": "vector 1 1 1 0",
     "_Detail2Color": "vector 0 0 0 0",
     "_ActivityColor": "vector 1 1 1 0",
     "_AnimPhase": "vector 0 0.5 1 0",
     "_FakeDistance": "float 1" },
  "keywords": ["COLOR_POST_EFFECT_ON", "FAKE_DISTANCE"],
  "passes": [{"blend": "alpha", "stencil": {"reference": 1, "compare": "_StencilInteriorComp"}}] }*/
#include "Engine.glsl"
// The boiling surface of a star. The maps hold intensities; colours above 1 burn out, and that makes
// the fire: little light gives deep red, more orange, then pale yellow.
#include "Sky/Layer.glsl"
#include "Sky/FakeDistance.glsl"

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
#include "Sky/Map.glsl"

// A map that is carried along: two samples, each of which fades out before it has gone too far.
float Carried(sampler2D map, vec2 at, vec2 current, float tiles) {
    float first = OnMap(map, at - current * (_AnimPhase.x - 0.5), tiles).r;
    float second = OnMap(map, at - current * (_AnimPhase.y - 0.5), tiles).r;
    return mix(first, second, _AnimPhase.z);
}

const float Strength = 0.03;  // Of the map's width

// Intensity of the surface and of its details.
vec2 Boiling(vec2 at) {
    vec2 current = (OnMap(_FlowTex, at).rg - 0.5) * 2.0 * Strength;
    return vec2(Carried(_MainTex, at, current, 1.0),
                Carried(_DetailTex, at * vec2(6.0, 3.0), current * 6.0, 3.0));
}

void main() {
    vec3 up = normalize(normal);
    vec2 stir = (OnMap(_FlowActivityTex, uv).rg - 0.5) * 0.6 * Strength;
    // Rounding may bring it above 1, and cards can't raise what is below 0 to a power.
    float facing = clamp(dot(up, normalize(CameraPositionInObject - place)), 0.0, 1.0);

    // At the poles a map runs together into rays. A part of it without spots lies flat over them.
    float atPole = 1.0 - smoothstep(0.3, 0.55, length(up.xz));
    vec2 flatPlace = vec2(0.89, 0.53) + up.xz * vec2(0.16, 0.32);
#ifdef ON_PROCESSOR
    // It would work out both everywhere. One ends at the other, along a ragged border at which both fade
    // into their mean.
    vec2 ragged = sin(up.xz * 37.0 + 2.0 * sin(up.zx * 61.0));
    float border = length(up.xz) + 0.05 * ragged.x * ragged.y - 0.3;
    vec2 mean = vec2(textureLod(_MainTex, vec2(0.5), 20.0).r, textureLod(_DetailTex, vec2(0.5), 20.0).r);
    vec2 boiling = mix(mean, Boiling(border < 0.0 ? flatPlace : uv), smoothstep(0.0, 0.06, abs(border)));
#else
    // Both for all pixels: where only some of them read a map, the card can't choose a level.
    vec2 boiling = mix(Boiling(uv), Boiling(flatPlace), atPole);
#endif
    float detail = boiling.y;
    float grains = boiling.x * (0.8 + 0.4 * detail);
    // The edge shows higher and cooler gas: it is darker and redder.
    float limb = 1.0 - 0.45 * (1.0 - facing) - 0.3 * pow(1.0 - facing, _Power);
    float heat = 0.56 * grains * sqrt(grains) * limb;
    // Fields shine where one looks through them at a low angle.
    float activity = Carried(_ActivityTex, uv, stir, 1.0) * (0.15 + 0.85 * detail * detail) * (1.0 - 0.8 * facing);

    // Spots would be flat patches in the ground colour of a blue or red star.
    vec3 ground = _Detail2Color.rgb * mix(0.3, 1.0, smoothstep(0.0, 0.3, boiling.x));
    vec3 colour = _DetailColor.rgb * heat + ground + _ActivityColor.rgb * activity;
    // As on film, what is too bright in one colour spills into the others: hot gas grows pale.
    vec3 over = clamp(colour - 0.8, 0.0, 3.0);
    colour += vec3(0.12 * over.b, 0.12 * (over.r + over.b), 0.12 * over.r + 0.6 * over.g);
    // The edge is soft, and the corona behind it shines through.
    float cover = 1.0 - exp(-7.0 * _Density * facing * facing);
    cover *= DiscCover(normal, CameraPositionInObject - place);
    outColor = Faded(vec4(max(colour, 0.0), cover));
}
#endif
