kelvara_program(catalog tools/catalog DEPENDS sky engine)
