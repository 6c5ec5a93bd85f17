kelvara_program(interfaceart tools/interfaceart DEPENDS engine)
