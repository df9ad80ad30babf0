# Writes the resource "BuildInfo", from which programs read their version. The build number is the count of commits.
set(_git git -c safe.directory=*)  # lets root build in another user's checkout
execute_process(COMMAND ${_git} rev-list --count HEAD WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                OUTPUT_VARIABLE RUDARA_BUILD_NUMBER OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
execute_process(COMMAND ${_git} log -1 --format=%cs WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                OUTPUT_VARIABLE RUDARA_BUILD_DATE OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
if(NOT RUDARA_BUILD_NUMBER)
  set(RUDARA_BUILD_NUMBER 1)  # a copy without the git history
endif()
configure_file(cmake/build_info.txt.in ${CMAKE_SOURCE_DIR}/content/resources/BuildInfo.txt @ONLY)
