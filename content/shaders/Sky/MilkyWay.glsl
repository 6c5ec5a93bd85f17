/*{ "queue": 1000,
  "properties": {
     "_MainTex": "texture black",
     "_Color": "color 0.8 0.8 0.8 1" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// The inner side of a sphere, without the parts that are black. The galaxy's north pole is −x, its
// centre lies near −z; the mesh has its own pole at y.

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = ObjectToClip(vec3(-inPosition.y, inPosition.z, -inPosition.x));
    uv = inUv;
}
#else
void main() {
    // Always the same level: clouds without the grain of single stars, and no seam.
    vec3 light = textureLod(_MainTex, uv, 1.0).rgb;
    // As for the eye, what is faint sinks into the black; the bright clouds stay as they are.
    float brightest = max(light.r, max(light.g, light.b));
    float seen = min(brightest * (1.0 / 0.36), 1.0);
    outColor = vec4(light * _Color.rgb * (seen * seen * (3.0 - 2.0 * seen)), 0);
}
#endif
