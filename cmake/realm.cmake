# What stands in for everything the client talks to: a library for the tests, a program for playing.
add_library(realm_web STATIC realm/web/HttpServer.cpp realm/web/Loop.cpp realm/web/Sockets.cpp)
target_include_directories(realm_web PUBLIC ${CMAKE_SOURCE_DIR})
target_precompile_headers(realm_web PRIVATE ${CMAKE_SOURCE_DIR}/src/foundation/Standard.h)
target_link_libraries(realm_web PUBLIC foundation)
