# The realm is a library for tests and a program for playing.
function(realm_library name)
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  corvane_standard_headers(${name})
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

file(GLOB web_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/realm/web/*.cpp)
set(web_batches ${web_sources})
corvane_batches(web_batches realm_web ${CMAKE_SOURCE_DIR})
add_library(realm_web STATIC ${web_batches})
realm_library(realm_web foundation)

file(GLOB_RECURSE realm_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/realm/*.cpp)
list(REMOVE_ITEM realm_sources ${web_sources} ${CMAKE_SOURCE_DIR}/realm/main.cpp)
corvane_batches(realm_sources realm ${CMAKE_SOURCE_DIR} ALONE
                AncientPath Arena CoopRooms Dungeons GuildMembers GuildWar GuildWar2 Mine Missions Raids Rifts)
add_library(realm_lib STATIC ${realm_sources})
realm_library(realm_lib realm_web gamedata)

add_executable(realm ${CMAKE_SOURCE_DIR}/realm/main.cpp)
target_link_libraries(realm PRIVATE realm_lib)
add_dependencies(realm content)
