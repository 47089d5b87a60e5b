# Compiles several sources at once, because most of the time is spent on headers that they share.
#
# Sources of one batch share an anonymous namespace, so their helpers need different names. The preset "single" compiles
# each source on its own, which also finds missing includes.
option(CORVANE_BATCHES "Compile about ten sources of a folder at once" ON)
if(CORVANE_BATCHES)
  # GCC treats types in included sources like types in headers.
  add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
endif()

# corvane_batches(LIST NAME ROOT): replaces the sources in LIST by generated files that include them. ROOT is the include
# folder that contains them. A batch never mixes folders, so that a new source changes few batches. Sources named after
# ALONE are compiled separately, because their helper functions have the same short names. SIZE is the number of sources in a batch.
function(corvane_batches list name root)
  if(NOT CORVANE_BATCHES)
    return()
  endif()
  cmake_parse_arguments(PARSE_ARGV 3 its "" "SIZE" "ALONE")
  if(NOT its_SIZE)
    set(its_SIZE 10)
  endif()
  foreach(source ${${list}})
    cmake_path(GET source STEM stem)
    if(stem IN_LIST its_ALONE)
      list(APPEND files ${source})
      continue()
    endif()
    # Relative names let all checkouts share the compiler cache.
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${root})
    cmake_path(GET source PARENT_PATH folder)
    string(MAKE_C_IDENTIFIER "${folder}" folder)
    list(APPEND sources_${folder} ${source})
    list(LENGTH sources_${folder} count)
    math(EXPR number "(${count} - 1) / ${its_SIZE} + 1")
    list(APPEND batches ${folder}_${number})
    string(APPEND text_${folder}_${number} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES batches)
  foreach(batch ${batches})
    set(file ${CMAKE_BINARY_DIR}/batches/${name}/${batch}.cpp)
    file(CONFIGURE OUTPUT ${file} CONTENT "${text_${batch}}" @ONLY)
    list(APPEND files ${file})
  endforeach()
  set(${list} ${files} PARENT_SCOPE)
endfunction()
