kelvara_program(skypicture tools/skypicture DEPENDS sky_pictures)

# Fails when a line is off its body.
add_test(NAME skypicture/lines COMMAND skypicture --lines WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
set_tests_properties(skypicture/lines PROPERTIES COST 100)  # The longest begins first.
