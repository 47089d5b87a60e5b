# One test program per folder of tests/. Starting a program for each test case would take longer than the cases.
find_package(GTest REQUIRED)

# All test programs share the precompiled header of the first one.
function(corvane_test_headers name)
  if(TARGET test_foundation AND NOT name STREQUAL test_foundation)
    target_precompile_headers(${name} REUSE_FROM test_foundation)
  else()
    target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/src/foundation/Standard.h <gtest/gtest.h>)
  endif()
endfunction()

# Tests must not report to outside services.
set(reports_to_nobody "CORVANE_TELEMETRY_ENDPOINT_URL=;CORVANE_LOGGLY_CLIENT_URL=")
# By default the sanitizer stores long call stacks and hundreds of megabytes of freed memory, which takes a quarter of
# the time.
set(test_environment "${reports_to_nobody};ASAN_OPTIONS=malloc_context_size=8:quarantine_size_mb=16")

# corvane_tests(FOLDER [SHARDS n] LINKS library...): SHARDS splits the program into n parallel tests.
function(corvane_tests folder)
  cmake_parse_arguments(PARSE_ARGV 1 its "" "SHARDS" "LINKS")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  # Small batches, so that a changed test is compiled quickly.
  corvane_batches(sources test_${folder} ${CMAKE_SOURCE_DIR}/tests SIZE 5)
  add_executable(test_${folder} ${sources})
  target_include_directories(test_${folder} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  corvane_test_headers(test_${folder})
  target_link_libraries(test_${folder} PRIVATE ${its_LINKS} GTest::gtest_main)
  if(NOT folder MATCHES "foundation|protocol")
    add_dependencies(test_${folder} content)
  endif()
  if(NOT its_SHARDS)
    add_test(NAME ${folder} COMMAND test_${folder} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${folder} PROPERTIES ENVIRONMENT "${test_environment}")
    return()
  endif()
  foreach(shard RANGE 1 ${its_SHARDS})
    math(EXPR index "${shard} - 1")
    add_test(NAME ${folder}_${shard} COMMAND test_${folder} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${folder}_${shard} PROPERTIES
                         ENVIRONMENT "${test_environment};GTEST_TOTAL_SHARDS=${its_SHARDS};GTEST_SHARD_INDEX=${index}" COST 50)
  endforeach()
endfunction()

corvane_tests(foundation LINKS foundation)

file(GLOB support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
add_library(test_support STATIC ${support})
target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests)
corvane_test_headers(test_support)
target_link_libraries(test_support PUBLIC gamedata GTest::gtest)

corvane_tests(engine LINKS engine realm_web)
corvane_tests(protocol LINKS protocol protocol_schema)
corvane_tests(net LINKS net realm_web)
corvane_tests(assets LINKS content_packing realm_web)
corvane_tests(session LINKS session)
corvane_tests(gamedata LINKS test_support gamedata realm_web)
corvane_tests(account LINKS test_support battle)
corvane_tests(battle LINKS test_support battle)
corvane_tests(content LINKS battle content_packing)
corvane_tests(ui LINKS test_support app)
corvane_tests(battleview LINKS test_support app)
corvane_tests(features LINKS test_support app)
corvane_tests(services LINKS test_support app)
corvane_tests(realm LINKS realm_lib)
corvane_tests(journeys SHARDS 24 LINKS realm_lib app)

# Tests random input for a minute. scripts/fuzz can run longer.
find_program(CLANG clang++)
if(CLANG)
  add_custom_target(fuzz ALL
    COMMAND ${CMAKE_COMMAND} --preset fuzz
    COMMAND ${CMAKE_COMMAND} --build build/fuzz --target fuzz_protocol fuzz_chat
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    COMMENT "Building the fuzz targets")
  foreach(target protocol chat)
    add_test(NAME fuzz_${target} COMMAND ${CMAKE_SOURCE_DIR}/scripts/fuzz ${target} 60)
    set_tests_properties(fuzz_${target} PROPERTIES LABELS fuzz TIMEOUT 1800 COST 100)  # starts the longest tests first
  endforeach()
endif()
