// What the layer gives to every shader. Include it first; the properties of the shader's head are
// declared before it. Each file is compiled once with VERTEX and once with FRAGMENT defined.
//
// World: left-handed, x right, y up, z forward. Colours are used as they are, without conversions.

#ifdef VERTEX
#define VARYING out
in vec3 inPosition;
in vec3 inNormal;
in vec4 inTangent;  // Bitangent = cross(normal, tangent.xyz) * tangent.w
in vec4 inColor;
in vec2 inUv;
in vec2 inUv2;
#else
#define VARYING in
out vec4 outColor;
#endif

uniform mat4 engine_ObjectToClip;
uniform int _ProjectionQuality;

uniform mat4 ObjectToWorld;
uniform mat4 WorldToObject;
uniform mat4 WorldToView;             // The camera looks along -z
uniform vec3 CameraPosition;          // In the world
uniform vec3 CameraPositionInObject;  // Exact also where the world's numbers are large
uniform vec4 TargetSize;              // Width and height in pixels, 1/width, 1/height

uniform float _Time;      // Seconds at the frame's start
uniform float SceneTime;  // Seconds since the scene was loaded

uniform vec3 LightDirection;  // From the surface to the first light, in the world
uniform vec4 LightColor;

// Offsets of RenderTarget::BlitTaps in texture coordinates: xy and zw of each.
uniform vec4 _Taps01;
uniform vec4 _Taps23;

// The only way to gl_Position: nobody else knows how depth is kept.
vec4 ObjectToClip(vec3 position) {
#ifdef HAS_mvp1
    if (_ProjectionQuality == 1) {
        vec4 clip = mvp1 * vec4(position, 1);
        clip.z = (clip.w - clip.z) * 0.5;
        return clip;
    }
#endif
    return engine_ObjectToClip * vec4(position, 1);
}

vec3 NormalToWorld(vec3 normal) {
    return normalize(normal * mat3(WorldToObject));
}

vec2 ScaleAndOffset(vec2 uv, vec4 scaleOffset) {
    return uv * scaleOffset.xy + scaleOffset.zw;
}
