kelvara_program(mappacker tools/mappacker DEPENDS photographs maps engine)
