kelvara_program(craft tools/craft DEPENDS sky maps)
