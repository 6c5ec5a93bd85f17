kelvara_program(craft tools/craft DEPENDS craft_models)
