kelvara_program(objectinfo tests/objectinfo)
target_link_libraries(objectinfo PRIVATE test_support)  # its folder that vanishes

# Fails when an object has no text, no figures or a figure without a title.
add_test(NAME objectinfo COMMAND objectinfo --all WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
