kelvara_program(mappacker tools/mappacker DEPENDS maps engine)
