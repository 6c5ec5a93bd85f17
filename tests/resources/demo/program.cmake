kelvara_program(resources_demo tests/resources/demo)
