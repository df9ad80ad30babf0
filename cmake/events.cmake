# event_catalog(<target> <folder>): adds to the target the structs that tools/event_generator generates from the
# schemas in <folder>. The generator runs when CMake configures the build, and again whenever a schema changes. It
# needs Debian's own Python, for which the package python3-protobuf is installed.
function(event_catalog target folder)
  set(generator ${CMAKE_SOURCE_DIR}/tools/event_generator/generate.py)
  set(schemas ${CMAKE_SOURCE_DIR}/${folder})
  set(output ${CMAKE_BINARY_DIR}/generated/${target})
  file(GLOB_RECURSE inputs CONFIGURE_DEPENDS ${schemas}/*.proto)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${inputs} ${generator})
  get_filename_component(root ${schemas} DIRECTORY)
  execute_process(COMMAND /usr/bin/python3 ${generator} ${schemas} ${root} ${output}
                  OUTPUT_VARIABLE sources COMMAND_ERROR_IS_FATAL ANY)
  target_sources(${target} PRIVATE ${sources})
  target_include_directories(${target} PUBLIC ${output})
endfunction()
