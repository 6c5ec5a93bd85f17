kelvara_program(deepsky tools/deepsky DEPENDS deep_sky)

# Fails when a line misses its stars or a file is missing.
add_test(NAME deepsky/check COMMAND deepsky check WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
