kelvara_program(planetmaps tools/planetmaps DEPENDS maps engine)
