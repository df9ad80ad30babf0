# What the programs say about their own build: the resource "BuildInfo". The number grows with every commit.
set(_git git -c safe.directory=*)  # also where root builds in somebody else's checkout
execute_process(COMMAND ${_git} rev-list --count HEAD WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                OUTPUT_VARIABLE RUDARA_BUILD_NUMBER OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
execute_process(COMMAND ${_git} log -1 --format=%cs WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                OUTPUT_VARIABLE RUDARA_BUILD_DATE OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
if(NOT RUDARA_BUILD_NUMBER)
  set(RUDARA_BUILD_NUMBER 1)  # a copy without its history
endif()
configure_file(cmake/build_info.txt.in ${CMAKE_SOURCE_DIR}/content/resources/BuildInfo.txt @ONLY)
