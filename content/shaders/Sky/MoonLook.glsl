// The colours of a rocky globe on which the shadow of another one falls.
vec3 Look() {
    vec3 light = Sunlight(0.65 * TowardsSunOnRock()) * Eclipse(place);
    vec3 colour = Tinted(GroundColour()) * light;
    return WithRim(colour, light);
}
