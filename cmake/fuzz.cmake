# Fuzz targets use as few sources as possible, because Debian's clang cannot compile all of GCC's standard library.
file(GLOB codec ${CMAKE_SOURCE_DIR}/src/protocol/*.cpp)
list(FILTER codec EXCLUDE REGEX Json)
set(foundation ${CMAKE_SOURCE_DIR}/src/foundation)
add_executable(fuzz_protocol ${CMAKE_SOURCE_DIR}/tests/fuzz/protocol.cpp ${codec} ${messages}
               ${foundation}/DateTime.cpp ${foundation}/QxGukey.cpp)
target_include_directories(fuzz_protocol PRIVATE ${CMAKE_SOURCE_DIR}/src ${generated})
target_precompile_headers(fuzz_protocol PRIVATE ${foundation}/Standard.h)
target_link_libraries(fuzz_protocol PRIVATE -fsanitize=fuzzer)

set(net ${CMAKE_SOURCE_DIR}/src/net)
add_executable(fuzz_chat ${CMAKE_SOURCE_DIR}/tests/fuzz/chat.cpp ${net}/XmppSession.cpp ${net}/XmlStream.cpp
               ${net}/DigestLogin.cpp ${foundation}/DateTime.cpp ${foundation}/QxGukey.cpp ${foundation}/NumberText.cpp)
target_include_directories(fuzz_chat PRIVATE ${CMAKE_SOURCE_DIR}/src)
target_precompile_headers(fuzz_chat PRIVATE ${foundation}/Standard.h)
target_link_libraries(fuzz_chat PRIVATE -fsanitize=fuzzer PkgConfig::EXPAT PkgConfig::CRYPTO)
