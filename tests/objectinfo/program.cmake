kelvara_program(objectinfo tests/objectinfo)
target_link_libraries(objectinfo PRIVATE test_support)  # its folder that vanishes
