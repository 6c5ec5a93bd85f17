kelvara_program(infographics tools/infographics DEPENDS object_figures craft_models sky_pictures
    mission_tables maps)
