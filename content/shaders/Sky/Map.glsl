// Maps of globes. Include it in fragment shaders, after `place` on a globe of radius 1.
//
// Towards the poles a map's columns run together, and at the disc's edge a pixel covers a long strip.
// Cards read both well. The processor has no time for that, and would smear them: it takes the level
// by the ground that the pixel covers.
vec4 OnMap(sampler2D map, vec2 at, float tiles) {
#ifdef ON_PROCESSOR
    float ground = length(cross(dFdx(place), dFdy(place)));
    float rows = float(textureSize(map, 0).y) * tiles / 3.14159;  // A radian
    return textureLod(map, at, 0.5 * log2(ground) + log2(rows));
#else
    return texture(map, at);
#endif
}

vec4 OnMap(sampler2D map, vec2 at) {
    return OnMap(map, at, 1.0);
}
