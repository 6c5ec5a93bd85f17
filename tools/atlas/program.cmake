kelvara_program(atlas tools/atlas DEPENDS maps sky engine)
