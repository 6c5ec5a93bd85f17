kelvara_program(milkyway tools/milkyway DEPENDS maps app sky engine)
