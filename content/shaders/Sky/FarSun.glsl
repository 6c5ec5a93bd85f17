// The plain Sun never gets tiny on the screen. The farther away it is, the more it blazes like a star.

VARYING float farness;  // 1 at its smallest size

#ifdef VERTEX
vec3 FromFar(vec3 position) {
    const float Smallest = 0.015;  // Of half the picture's height
    mat4 m = engine_ObjectToClip;
    float radius = length(vec3(m[0][1], m[1][1], m[2][1])) / max(m[3][3], 1e-6);
    farness = 1.0 - smoothstep(Smallest, 4.0 * Smallest, radius);
    return position * max(1.0, Smallest / radius);
}
#endif
