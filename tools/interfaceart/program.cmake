kelvara_program(interfaceart tools/interfaceart DEPENDS maps engine)
