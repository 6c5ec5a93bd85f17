kelvara_program(whereis tools/whereis DEPENDS ui sky engine)
