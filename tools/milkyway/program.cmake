kelvara_program(milkyway tools/milkyway DEPENDS text_tables maps app sky engine)
