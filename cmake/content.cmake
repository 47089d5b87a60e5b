# Packs content/ into the build folder, next to the programs. Runs in every build, because the packer itself detects
# changes quickly.
file(GLOB packer_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/packer/*.cpp)
list(REMOVE_ITEM packer_sources ${CMAKE_SOURCE_DIR}/content/packer/main.cpp)
add_library(content_packing STATIC ${packer_sources})
target_include_directories(content_packing PUBLIC ${CMAKE_SOURCE_DIR})
corvane_standard_headers(content_packing)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
target_link_libraries(content_packing PUBLIC battle PkgConfig::VORBIS)

add_executable(content_packer ${CMAKE_SOURCE_DIR}/content/packer/main.cpp)
target_link_libraries(content_packer PRIVATE content_packing)

option(CORVANE_SMALL_CONTENT "Pack the content as small as players should download it, which takes long" OFF)
add_custom_target(content ALL
  COMMAND content_packer ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content
    $<$<BOOL:${CORVANE_SMALL_CONTENT}>:--small>
  COMMAND_EXPAND_LISTS
  COMMENT "Packing the content")
add_dependencies(corvane content)
