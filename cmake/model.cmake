# generated_model(<target> <catalogue folder> <include folder> <namespace>)
# generated_snapshots(<target> <catalogue folder> <include folder> <namespace>)
#
# Add to the target what tools/model_generator generates from a component catalogue: the data model, or the functions
# that write its components to snapshots and read them. The generator runs when CMake configures the build, and again
# whenever the catalogue or the generator changes.
function(_from_catalogue what target catalogue include_folder namespace)
  set(generator ${CMAKE_SOURCE_DIR}/tools/model_generator)
  set(output ${CMAKE_BINARY_DIR}/generated/${target})
  file(GLOB inputs CONFIGURE_DEPENDS ${generator}/*.py ${CMAKE_SOURCE_DIR}/${catalogue}/*.txt)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${inputs})
  execute_process(
    COMMAND python3 ${generator}/generate.py ${what} ${CMAKE_SOURCE_DIR}/${catalogue} ${output} ${include_folder}
            ${namespace}
    OUTPUT_VARIABLE sources COMMAND_ERROR_IS_FATAL ANY)
  target_sources(${target} PRIVATE ${sources})
endfunction()

function(generated_model target)
  _from_catalogue(model ${ARGV})
  target_include_directories(${target} PUBLIC ${CMAKE_BINARY_DIR}/generated/${target})
endfunction()

function(generated_snapshots)
  _from_catalogue(snapshots ${ARGV})
endfunction()
