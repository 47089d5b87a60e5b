# The generator converts each schema file to a header and a source in the build folder. It does not touch unchanged
# files, so that only users of changed messages are rebuilt.
set(schema ${CMAKE_SOURCE_DIR}/src/protocol/schema)
set(generated ${CMAKE_BINARY_DIR}/generated)

set(generator ${CMAKE_SOURCE_DIR}/src/protocol/generator)
add_library(protocol_schema STATIC ${generator}/Check.cpp ${generator}/Schema.cpp ${generator}/Tokens.cpp)
target_include_directories(protocol_schema PUBLIC ${CMAKE_SOURCE_DIR}/src)
add_executable(protocol_generator ${generator}/EmitHeader.cpp ${generator}/EmitSource.cpp ${generator}/main.cpp)
target_link_libraries(protocol_generator PRIVATE protocol_schema)

file(GLOB schema_files CONFIGURE_DEPENDS ${schema}/*.txt)
set(messages ${generated}/protocol/registry.cpp)
foreach(file ${schema_files})
  get_filename_component(domain ${file} NAME_WE)
  list(APPEND messages ${generated}/protocol/${domain}.cpp)
  list(APPEND message_headers ${generated}/protocol/${domain}.h)
endforeach()
add_custom_command(
  OUTPUT ${messages} ${message_headers}
  COMMAND protocol_generator ${schema} ${generated}/protocol
  DEPENDS protocol_generator ${schema_files}
  COMMENT "Generating the messages")

set(message_batches ${messages})
corvane_batches(message_batches messages ${generated})
target_sources(protocol PRIVATE ${message_batches} ${message_headers})
target_include_directories(protocol PUBLIC ${generated})
