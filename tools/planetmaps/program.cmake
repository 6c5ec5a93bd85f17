kelvara_program(planetmaps tools/planetmaps DEPENDS planet_maps)
