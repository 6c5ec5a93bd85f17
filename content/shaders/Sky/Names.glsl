/*{ "queue": 2004,
  "properties": {
     "mvp1": "matrix",
     "_MainTex": "texture clear",
     "_FadeColor": "color 1 1 1 1",
     "_Opacity": "float 1",
     "PSS": "float 1",
     "_Alpha": "float 1",
     "_EdgeWidth": "float 2",
     "_Color": "color 1 1 1 1",
     "_StencilInteriorComp": "int 6" },
  "keywords": ["COLOR_POST_EFFECT_ON"],
  "passes": [{"blend": "alpha", "depthWrite": false, "cull": "off",
              "stencil": { "reference": 1, "compare": "_StencilInteriorComp" }}] }*/
#include "Engine.glsl"
#include "Sky/Layer.glsl"
// Names on the ground: light letters with a soft dark edge, so that they can be read on
// bright highlands, dark seas and by night.

VARYING vec2 uv;
VARYING vec2 cell;  // 0 to 1 over the glyph: around it lie others
VARYING vec2 kind;  // Edge 0 or letter 1, and how opaque

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(inPosition);
    // Large names follow the ground only roughly. Depth falls with the distance, from 1.
    gl_Position.z *= 1.0 + 0.03 / length(CameraPositionInObject);
    uv = inUv;
    cell = inUv2;
    kind = inColor.ra;
}
#else
// At so many pixels from here.
float GlyphAt(vec2 pixels) {
    mat2 perPixel = mat2(dFdx(cell), dFdy(cell));
    vec2 there = abs(cell + perPixel * pixels - 0.5);
    float inside = step(max(there.x, there.y), 0.5);
    return inside * textureLod(_MainTex, uv + mat2(dFdx(uv), dFdy(uv)) * pixels, 0.0).a;
}

// Small letters hold many of the texture's pixels in one of the screen.
float Letter() {
    float sum = 0.0;
    for (int i = 0; i < 16; ++i)
        sum += GlyphAt((vec2(i & 3, i >> 2) - 1.5) * 0.25);
    return sum / 16.0;
}

float Edge() {
    float sum = 0.0;
    for (int i = 0; i < 12; ++i) {
        float angle = 0.5236 * float(i);
        vec2 way = vec2(cos(angle), sin(angle)) * _EdgeWidth;
        sum += GlyphAt(way) + 1.5 * GlyphAt(0.5 * way);
    }
    return min(sum / 9.0, 1.0);
}

// Names of seas let the ground through.
float Calm() {
    float pixelsPerTexel = 1.0 / length(dFdx(uv) / _MainTex_TexelSize.xy);
    return mix(1.0, 0.6, smoothstep(0.6, 2.5, pixelsPerTexel));
}

void main() {
    float letter = Letter();
    float cover = kind.x > 0.5 ? letter : 0.65 * Edge() * (1.0 - letter);
    // The ground has the body's colour, too: letters have only a tint of it.
    vec3 colour = mix(vec3(1.0), _Color.rgb, 0.3);
    outColor = Faded(vec4(colour * kind.x, cover * kind.y * _Alpha * Calm()));
}
#endif
