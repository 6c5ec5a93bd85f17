// Sunlight on rough ground without air, which throws light back to where it came from: a full disc is bright
// up to its edge and shows little relief (Seeliger's law, softened).
//
// `sun` is the cosine between the relief and the Sun, `plain` the normal without relief; night falls while the
// cosine between that one and the Sun goes from dusk.y to dusk.x.
float SunOnRock(float sun, vec3 relief, vec3 plain, vec3 view, vec2 dusk) {
    float smoothly = dot(plain, _LightDir.xyz);
    // Slopes that face away still see lit ground around them: whichever is larger, without a seam.
    float around = 0.25 * smoothly;
    sun = 0.5 * (sun + around + sqrt((sun - around) * (sun - around) + 0.01));
    // Towards the edge of night hills stand in each other's shadow.
    sun *= smoothstep(dusk.x, dusk.y, smoothly);
    float eye = max(0.12, dot(0.5 * (relief + plain), view));
    return sun <= 0.0 ? sun : mix(min(1.2, 2.0 * sun / (sun + eye)), sun, 0.25);
}
