kelvara_program(skypicture tests/skypicture DEPENDS sky engine)
