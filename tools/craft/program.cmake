kelvara_program(craft tools/craft DEPENDS sky planet_maps)
