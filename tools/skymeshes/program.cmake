kelvara_program(skymeshes tools/skymeshes DEPENDS engine)
