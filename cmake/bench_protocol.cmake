# The benchmark compares codecs with its own record, which is generated like the messages.
set(records ${CMAKE_BINARY_DIR}/generated_bench)
add_custom_command(
  OUTPUT ${records}/protocol/heroes.h ${records}/protocol/heroes.cpp ${records}/heroes.pb.h ${records}/heroes.pb.cc
  COMMAND protocol_generator ${CMAKE_SOURCE_DIR}/bench/protocol ${records}/protocol
  COMMAND protoc --proto_path=${CMAKE_SOURCE_DIR}/bench/protocol --cpp_out=${records} heroes.proto
  DEPENDS protocol_generator bench/protocol/heroes.txt bench/protocol/heroes.proto)
pkg_check_modules(PROTOBUF REQUIRED IMPORTED_TARGET protobuf)
corvane_bench(protocol protocol PkgConfig::PROTOBUF)
target_sources(bench_protocol PRIVATE ${records}/protocol/heroes.cpp ${records}/heroes.pb.cc)
target_include_directories(bench_protocol PRIVATE ${records})
