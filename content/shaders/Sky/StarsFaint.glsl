/*{ "queue": 1000,
  "properties": {
     "mvp1": "matrix",
     "_CameraPos": "vector",
     "_MainTex": "texture white",
     "_Color": "color 1 1 1 1",
     "_Alpha": "float 1",
     "_Scale": "float 4",
     "_MinRadius": "float 4",
     "_MaxRadius": "float 32",
     "_IntTime": "float",
     "_FracTime": "float" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
#include "Sky/StarQuad.glsl"
// Stars that all have the same size. The picture is that of one white star.

VARYING vec2 place;
VARYING vec3 light;

#ifdef VERTEX
const float Faintness = 0.4;  // Else they outshine the smallest ones of the bright chunks

// The first texture coordinates name a cell in the colours' picture of the bright stars: blue to
// red from the top, then on in the second column.
vec3 StarColor(vec2 uv, vec2 corner) {
    vec2 middle = uv - corner * vec2(0.25, 0.125);
    float type = floor(middle.x * 2.0) * 4.0 + 3.0 - floor(middle.y * 4.0);
    vec3 blue = vec3(0.55, 0.70, 1.0), white = vec3(1.0), orange = vec3(1.0, 0.66, 0.40);
    return type < 1.5 ? mix(blue, white, type / 1.5) : mix(white, orange, min((type - 1.5) / 3.0, 1.0));
}

void main() {
    vec2 corner = sign(inUv2);
    if (corner.x == 0.0) {  // Taken out of the field
        gl_Position = Nowhere;
        return;
    }
    place = corner * 0.5 + 0.5;
    float strength = _Color.a * _Alpha * Faintness * SizeFrom(_CameraPos.xyz, inPosition);
    light = StarColor(inUv, corner) * _Color.rgb * strength;
    gl_Position = StarCorner(inPosition, corner, min(_Scale, _MaxRadius));
}
#else
void main() {
    outColor = vec4(max(texture(_MainTex, place).rgb * light, 0.0), 0);
}
#endif
