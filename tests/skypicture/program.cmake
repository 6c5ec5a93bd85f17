kelvara_program(skypicture tests/skypicture DEPENDS app sky engine)
