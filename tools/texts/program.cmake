kelvara_program(texts tools/texts DEPENDS text_checks)
add_test(NAME texts COMMAND texts check WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
