kelvara_program(kelvara2-bench tools/bench)
# The tests' own library isn't optimised, and its templates would stand in for the program's.
target_sources(kelvara2-bench PRIVATE ${CMAKE_SOURCE_DIR}/tests/support/HttpTestServer.cpp
    ${CMAKE_SOURCE_DIR}/tests/support/TemporaryFolder.cpp)

# Debian's libnova-dev brings another planetary library to compare with. The pattern makes the next
# build look again when the package comes or goes.
file(GLOB NOVA_HEADER CONFIGURE_DEPENDS /usr/include/libnova/libnova.h)
find_library(NOVA_LIBRARY nova)
if(NOVA_HEADER AND NOVA_LIBRARY)
    target_compile_definitions(kelvara2-bench PRIVATE HAVE_LIBNOVA)
    target_link_libraries(kelvara2-bench PRIVATE ${NOVA_LIBRARY})
endif()
