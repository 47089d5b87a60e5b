# One benchmark program a file of bench/: bench/json.cpp becomes bench_json.
find_package(benchmark REQUIRED)

function(corvane_bench name)
  add_executable(bench_${name} ${CMAKE_SOURCE_DIR}/bench/${name}.cpp)
  target_link_libraries(bench_${name} PRIVATE ${ARGN} benchmark::benchmark_main)
endfunction()
corvane_bench(json foundation)
corvane_bench(table foundation)
include(cmake/bench_protocol.cmake)
corvane_bench(ui_frame engine)
corvane_bench(net net realm_web)
corvane_bench(scene engine)
corvane_bench(draw engine)
