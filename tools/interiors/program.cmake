kelvara_program(interiors tools/interiors DEPENDS text_tables maps engine)
