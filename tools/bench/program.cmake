kelvara_program(kelvara2-bench tools/bench)
target_link_libraries(kelvara2-bench PRIVATE test_support)  # its web server

# Debian's libnova-dev brings another planetary library to compare with. The pattern makes the next
# build look again when the package comes or goes.
file(GLOB NOVA_HEADER CONFIGURE_DEPENDS /usr/include/libnova/libnova.h)
find_library(NOVA_LIBRARY nova)
if(NOVA_HEADER AND NOVA_LIBRARY)
    target_compile_definitions(kelvara2-bench PRIVATE HAVE_LIBNOVA)
    target_link_libraries(kelvara2-bench PRIVATE ${NOVA_LIBRARY})
endif()
