kelvara_program(tiles tools/tiles DEPENDS photographs planet_maps maps sky engine)
