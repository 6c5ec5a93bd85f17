/*{ "queue": 9500,
  "properties": {
     "_MainTex": "texture white",
     "_SunPosition": "vector",
     "_Towards": "matrix",
     "_CameraAspect": "float 1",
     "_Angle": "float",
     "_Size": "float",
     "_Opacity": "float" },
  "passes": [{"blend": ["one", "one", "zero", "one"], "depthTest": "off", "depthWrite": false, "cull": "off"}] }*/
#include "Engine.glsl"
// Reflections in the lens, on the line from the body through the picture's middle. A vertex tells its
// picture's size (x) and place on that line (y), its normal the corner. They stand before a camera that
// looks elsewhere than the present one when _Towards turns them.

VARYING vec2 uv;
VARYING vec3 light;

#ifdef VERTEX
void main() {
    uv = inUv;
    light = inColor.rgb * (inColor.a * 3.3 * _Opacity);
    // Before a body in the picture's middle all reflections would lie on one another.
    if (inPosition.y != 0.0)
        light *= smoothstep(0.05, 0.4, length(_SunPosition.xy));
    if (_Opacity <= 0.0) {
        gl_Position = vec4(0, 0, -2, 1);  // Nowhere
        return;
    }
    float angle = _Angle - 0.7853981634;
    vec2 along = vec2(cos(angle), sin(angle));
    vec2 corner = inNormal.xy * (7.0 * _Size * inPosition.x);  // Half heights of the screen
    corner = vec2(corner.x * along.x - corner.y * along.y, corner.x * along.y + corner.y * along.x);
    corner.x /= _CameraAspect;
    vec3 place = mat3(_Towards) * vec3(_SunPosition.xy * (1.0 - inPosition.y) + corner, 1);
    gl_Position = vec4(place.xy, 0.5 * place.z, place.z);
}
#else
void main() {
    outColor = vec4(max(texture(_MainTex, uv).rgb * light, 0.0), 0);
}
#endif
