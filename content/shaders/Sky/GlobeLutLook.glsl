// The colours of ground whose light comes from a ramp, under thin air.
vec3 Look() {
    vec3 light = Sunlight(TowardsSun());
    vec3 colour = Tinted(GroundColour()) * light;
    return WithRim(colour, light);
}
