kelvara_program(bundle tools/bundle DEPENDS engine)
