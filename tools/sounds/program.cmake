kelvara_program(sounds tools/sounds DEPENDS engine)
