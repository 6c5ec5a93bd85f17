// Asteroids between two planets, each a square whose streams hold its orbit. Include it after
// Engine.glsl.

#ifdef VERTEX
struct Asteroid {
    vec4 centre;   // on the screen
    vec3 place;    // from the Sun
    float radius;  // Earth radii, far larger than real ones: else nobody would ever meet one
    float pixels;  // the same on the screen
    float belt;    // the belt's radius in pixels, as far away as this asteroid
};

Asteroid PlaceAsteroid() {
    float longitude = inPosition.x + inNormal.y * _Year;
    float distance = _MeanRadius + inPosition.y * _rVariance;
    Asteroid a;
    a.place = vec3(-distance * cos(longitude), inPosition.z * _yVariance, -distance * sin(longitude));
    a.centre = ObjectToClip(a.place);
    float chance = inNormal.x;
    a.radius = _MeanRadius * mix(1e-5, 6e-5, chance * chance * chance);
    float tangent = _MeanRadius / _MeanDistance;  // of half the field of view, on the shorter side
    float pixels = min(TargetSize.x, TargetSize.y) * 0.5 / (max(a.centre.w, 1e-6) * tangent);
    a.pixels = a.radius * pixels;
    a.belt = _MeanRadius * pixels;
    return a;
}

// How far the stone has replaced the point.
float StoneShare(Asteroid a) {
    return a.centre.w > 0.0 ? smoothstep(3.0, 6.0, a.pixels) : 0.0;
}

const vec4 Nowhere = vec4(0, 0, -2, 1);
#endif
