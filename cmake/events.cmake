# event_catalog(<target> <folder>): adds to the target what tools/event_generator makes of the schemas in <folder>.
# Debian's own Python has the library it needs. Like the match's model it runs when the build is configured, which happens again whenever a schema changes.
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
