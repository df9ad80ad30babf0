# unit(<folder> [USES <folder>...] [LIBS <target>...] [TEST_LIBS <target>...] [TEST_PROCESSES <count>])
#
# Defines a static library for src/<folder>, named after the folder with underscores for slashes, with its tests from
# tests/<folder> (<unit>_tests) and its benchmarks from bench/<folder> (<unit>_bench).
# USES lists the units that this one may include; tools/check_sources.py reads the same lines and enforces them.
# TEST_LIBS are linked with the tests only, such as the other side of a connection.
# TEST_PROCESSES splits the tests among several processes, for units whose tests would otherwise finish last by far.
# Subfolders that are units themselves don't belong to this unit.

function(_unit_sources out root folder pattern)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${root}/${folder}/${pattern})
  foreach(other IN LISTS RUDARA_UNITS)
    if(other MATCHES "^${folder}/")
      list(FILTER files EXCLUDE REGEX "/${root}/${other}/")
    endif()
  endforeach()
  list(FILTER files EXCLUDE REGEX "/src/${folder}/main/")  # programs' main functions
  set(${out} ${files} PARENT_SCOPE)
endfunction()

# _batches(<variable> <src|tests|bench> <source>...): generates files that include up to RUDARA_BATCH sources each,
# named after the first one. Sources compiled together parse their headers and instantiate their templates only once.
# In src the sources of a batch come from one folder, in tests and bench from one unit. Includes don't contain the
# checkout's path, so that all checkouts share the compiler cache.
set(RUDARA_BATCH 32 CACHE STRING "Sources that are compiled together; 1 helps who works long on one folder")
function(_batches out root)
  set(batches "")
  foreach(source IN LISTS ARGN)
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/${root})
    set(folder ${root})
    if(root STREQUAL "src")
      cmake_path(GET source PARENT_PATH folder)
    endif()
    list(APPEND sources_${folder} ${source})
    list(LENGTH sources_${folder} count)
    math(EXPR place "(${count} - 1) % ${RUDARA_BATCH}")
    if(place EQUAL 0)
      set(batch_${folder} ${CMAKE_BINARY_DIR}/batches/${root}/${source})
      list(APPEND batches ${batch_${folder}})
    endif()
    string(APPEND lines_${batch_${folder}} "#include \"${source}\"\n")
  endforeach()
  foreach(batch IN LISTS batches)
    file(CONFIGURE OUTPUT ${batch} CONTENT "${lines_${batch}}" @ONLY)
  endforeach()
  set(${out} ${batches} PARENT_SCOPE)
endfunction()

# Precompiles headers once, for all targets that reuse them from <name>.
function(_precompiled name library)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
  target_link_libraries(${name} PRIVATE ${library})
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()
_precompiled(standard_header Threads::Threads ${CMAKE_SOURCE_DIR}/src/std.h)
if(RUDARA_TESTS)
  # Tests themselves aren't optimised, which saves a third of their compile time. What they test is.
  _precompiled(test_header GTest::gtest ${CMAKE_SOURCE_DIR}/src/std.h ${CMAKE_SOURCE_DIR}/tests/printed_values.h)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*.cpp)
  add_library(test_support STATIC ${sources})
  target_link_libraries(test_support PRIVATE GTest::gtest)
  target_precompile_headers(test_support REUSE_FROM test_header)
  foreach(target test_header test_support)
    target_compile_options(${target} PRIVATE -O0)
  endforeach()
endif()

# To search for leaks, a program has to trace itself, which some containers forbid.
if(RUDARA_SANITIZE)
  include(CheckCXXSourceRuns)
  set(CMAKE_REQUIRED_FLAGS -fsanitize=address)
  check_cxx_source_runs("int main() {}" RUDARA_FINDS_LEAKS)
  unset(CMAKE_REQUIRED_FLAGS)
  if(NOT RUDARA_FINDS_LEAKS)
    message(WARNING "Programs may not trace each other here: tests look for no leaks")
  endif()
endif()

# test_environment(<test> [<variable>=<value>...]): sets variables, and a time limit that only hanging tests reach.
# intercept_tls_get_addr=0: the leak search in threads' dynamic storage sometimes mistakes garbage for an address. The
# other sanitizer options halve the running time: memory isn't returned to the system, fewer freed blocks are held
# back, and allocations record shorter stacks.
function(test_environment test)
  set(sanitizer intercept_tls_get_addr=0:allocator_release_to_os_interval_ms=-1:quarantine_size_mb=32:malloc_context_size=10)
  if(RUDARA_SANITIZE AND NOT RUDARA_FINDS_LEAKS)
    string(APPEND sanitizer :detect_leaks=0)
  endif()
  set(environment LC_ALL=C.UTF-8 ASAN_OPTIONS=${sanitizer} ${ARGN})
  set_tests_properties(${test} PROPERTIES TIMEOUT 3600 ENVIRONMENT "${environment}")
endfunction()

function(unit folder)
  cmake_parse_arguments(arg "" "TEST_PROCESSES" "USES;LIBS;TEST_LIBS" ${ARGN})
  string(REPLACE "/" "_" name ${folder})
  set(uses "")
  if(NOT RUDARA_DEVTOOLS)
    list(REMOVE_ITEM arg_USES devtools)
  endif()
  foreach(use IN LISTS arg_USES)
    string(REPLACE "/" "_" use ${use})
    list(APPEND uses ${use})
  endforeach()

  _unit_sources(sources src ${folder} "*.cpp")
  if(sources)
    _batches(batches src ${sources})
    add_library(${name} STATIC ${batches})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${uses} ${arg_LIBS} Threads::Threads)
    target_precompile_headers(${name} REUSE_FROM standard_header)
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} INTERFACE ${uses} ${arg_LIBS})
  endif()

  if(RUDARA_TESTS)
    _unit_sources(tests tests ${folder} "*.cpp")
    if(tests)
      _batches(batches tests ${tests})
      add_executable(${name}_tests ${batches})
      target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
      target_link_libraries(${name}_tests PRIVATE ${name} ${arg_TEST_LIBS} test_support GTest::gtest)
      target_precompile_headers(${name}_tests REUSE_FROM test_header)
      target_compile_options(${name}_tests PRIVATE -O0)
      set(test ${name})
      set(processes 1)
      if(arg_TEST_PROCESSES)
        set(processes ${arg_TEST_PROCESSES})
      endif()
      foreach(number RANGE 1 ${processes})
        if(processes GREATER 1)
          set(test ${name}_${number})
        endif()
        math(EXPR index "${number} - 1")
        add_test(NAME ${test} COMMAND ${name}_tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        test_environment(${test} GTEST_TOTAL_SHARDS=${processes} GTEST_SHARD_INDEX=${index})
        if(processes GREATER 1)
          set_tests_properties(${test} PROPERTIES COST 1000)  # the longest ones start first
        endif()
      endforeach()
    endif()
  endif()

  _unit_sources(benches bench ${folder} "*.cpp")
  if(benches)
    _batches(batches bench ${benches})
    add_executable(${name}_bench ${batches})
    target_include_directories(${name}_bench PRIVATE ${CMAKE_SOURCE_DIR}/bench ${CMAKE_SOURCE_DIR}/tests)  # for the tests' match worlds
    target_link_libraries(${name}_bench PRIVATE ${name} benchmark::benchmark benchmark::benchmark_main)
    target_precompile_headers(${name}_bench REUSE_FROM standard_header)
  endif()
endfunction()

# program(<name> <folder> [<unit>]): defines an executable whose main function is in src/<folder>/main/<name>.cpp.
# It is linked with the folder's unit, or with <unit> if it needs no more than that.
function(program name folder)
  string(REPLACE "-" "_" file ${name})
  string(REPLACE "/" "_" unit ${folder})
  if(ARGN)
    string(REPLACE "/" "_" unit ${ARGN})
  endif()
  if(EXISTS ${CMAKE_SOURCE_DIR}/src/${folder}/main/${file}.cpp)
    add_executable(${name} ${CMAKE_SOURCE_DIR}/src/${folder}/main/${file}.cpp)
    target_link_libraries(${name} PRIVATE ${unit})
    target_precompile_headers(${name} REUSE_FROM standard_header)
  endif()
endfunction()
