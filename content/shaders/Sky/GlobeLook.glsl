// The colours of rough ground without air.
vec3 Look() {
    vec3 light = Sunlight(TowardsSunOnRock());
    vec3 colour = Tinted(GroundColour()) * light;
    return colour;
}
