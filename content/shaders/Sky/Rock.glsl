// A rock as a flat picture that is lit like a solid one. Include it after Engine.glsl.

#ifdef FRAGMENT
const float RockRadius = 0.42;  // of a picture's width

// `turn` is the angle by which the picture stands turned on the screen; `toSun` is seen from the
// camera: x right, y up, z towards it.
vec4 LitRock(sampler2D colours, sampler2D heights, vec2 uv, float turn, vec3 toSun, float cells) {
    vec4 colour = texture(colours, uv);
    vec2 pixel = 1.5 / vec2(textureSize(heights, 0));
    float left = texture(heights, uv - vec2(pixel.x, 0)).r, right = texture(heights, uv + vec2(pixel.x, 0)).r;
    float below = texture(heights, uv - vec2(0, pixel.y)).r, above = texture(heights, uv + vec2(0, pixel.y)).r;
    vec2 slope = vec2(left - right, below - above) * RockRadius / (2.0 * pixel * cells);
    float c = cos(turn), s = sin(turn);
    vec3 normal = normalize(vec3(c * slope.x - s * slope.y, s * slope.x + c * slope.y, 1));
    float light = 0.1 + 1.2 * smoothstep(-0.15, 1.0, dot(normal, toSun));
    return vec4(colour.rgb * light, colour.a);
}
#endif
