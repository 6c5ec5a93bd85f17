kelvara_program(catalog tools/catalog DEPENDS text_tables sky engine)
