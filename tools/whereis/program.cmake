kelvara_program(whereis tools/whereis DEPENDS ui_texts sky engine)
