kelvara_program(skypicture tests/skypicture DEPENDS app sky engine)

# Fails when a line is off its body.
add_test(NAME skypicture/lines COMMAND skypicture --lines WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
