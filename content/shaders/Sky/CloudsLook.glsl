// The colours of ground under drifting clouds, with lights at night.
vec3 Look() {
    float towardsSun = TowardsSun();
    vec3 light = Sunlight(towardsSun);
#ifdef TILES
    const float clouds = 0.0;  // They have a layer of their own.
#else
    float clouds = OnMap(_CloudsTex, ScaleAndOffset(uv, _CloudsTex_ST)).r;
#endif
    vec3 colour = Tinted(mix(GroundColour() * 1.1, vec3(0.95), clouds)) * light;
    float darkness = clamp(1.0 - (0.5 + 0.5 * towardsSun - 0.42) / 0.10, 0.0, 1.0);
    colour += OnMap(_NightTex, uv).rgb * (1.0 - 0.7 * clouds) * darkness;
    colour += _CloudsColor.rgb * clouds * darkness * 0.2;
    return colour;
}
