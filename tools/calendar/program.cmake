kelvara_program(calendar tools/calendar DEPENDS calendar_events)
add_test(NAME calendar/notices WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    COMMAND env -u DISPLAY -u WAYLAND_DISPLAY $<TARGET_FILE:calendar> notices)
