kelvara_program(whereis tools/whereis DEPENDS sky engine)
