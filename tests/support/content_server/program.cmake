kelvara_program(content_server tests/support/content_server DEPENDS test_support text_checks)
add_test(NAME online COMMAND content_server check WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
