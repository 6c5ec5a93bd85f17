# Run by every build: writes what the program reads about itself, and only when it has changed.
# cmake -D SOURCE=… -D VERSION=… -D BUNDLE_ID=… -P cmake/WritePackagedFacts.cmake

execute_process(COMMAND git describe --always --dirty WORKING_DIRECTORY ${SOURCE}
    OUTPUT_VARIABLE HASH OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET RESULT_VARIABLE FAILED)
set(HASH_MEMBER "")
if(NOT FAILED)
    set(HASH_MEMBER "  \"gitHash\": \"${HASH}\",\n")
endif()
file(CONFIGURE OUTPUT ${SOURCE}/content/data/versions.json @ONLY CONTENT
    "{\n  \"version\": \"${VERSION}\",\n${HASH_MEMBER}  \"bundleId\": \"${BUNDLE_ID}\"\n}\n")

# The program only starts with its expansion archive in place. It holds nothing so far.
set(FOLDER ${SOURCE}/content/expansion)
set(ARCHIVE main.${BUNDLE_ID}.obb)
if(NOT EXISTS ${FOLDER}/${ARCHIVE})
    file(WRITE ${FOLDER}/about.txt "Large content of ${BUNDLE_ID}.\n")
    execute_process(COMMAND ${CMAKE_COMMAND} -E tar cf ${ARCHIVE} --format=zip about.txt
        WORKING_DIRECTORY ${FOLDER})
    file(REMOVE ${FOLDER}/about.txt)
endif()
