kelvara_program(craft tools/craft DEPENDS craft_models)

# Fails when a part of a model floats beside its craft.
add_test(NAME craft/parts COMMAND craft check WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
