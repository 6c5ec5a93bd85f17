kelvara_program(theory_tables tools/ephemerides/tables DEPENDS engine)

add_executable(test_theory_tables ${CMAKE_CURRENT_LIST_DIR}/TheoryTablesTest.cpp
    ${CMAKE_CURRENT_LIST_DIR}/Vsop87Tables.cpp ${CMAKE_CURRENT_LIST_DIR}/Elp82bTables.cpp)
_kelvara_own_code(test_theory_tables)
target_link_libraries(test_theory_tables PRIVATE engine test_support)
set_target_properties(test_theory_tables PROPERTIES
    RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
add_test(NAME astronomy/theory_tables COMMAND test_theory_tables --gtest_brief=1)
