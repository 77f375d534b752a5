# How folders become libraries and programs. Sources are found by folder: adding a file changes no list.

option(UNITY "Compile the files of a folder together; off for tools that read compile_commands.json" ON)

# Another compiler than the last time begins with these headers, and so with everything.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE compiler)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/compiler.txt CONTENT "${compiler}")

# What many files include is compiled once. Its inline functions are made once too, in an object of their own, but for the release, where
# they are worth more in each place, and for the fuzzers, which keep even what nobody calls.
function(add_precompiled_header name header)
  set(source ${CMAKE_BINARY_DIR}/batches/precompiled_${name}.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT "")
  set_source_files_properties(${CMAKE_BINARY_DIR}/CMakeFiles/precompiled_${name}.dir/cmake_pch.hxx.cxx PROPERTIES
    OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/compiler.txt)
  add_library(precompiled_${name} OBJECT EXCLUDE_FROM_ALL ${source})
  target_link_libraries(precompiled_${name} PRIVATE common)
  target_precompile_headers(precompiled_${name} PRIVATE <${header}>)
  if(NOT CMAKE_BUILD_TYPE STREQUAL Release AND NOT FUZZ)
    # the linker drops those that nobody calls, some of which need what the standard library keeps to itself
    target_compile_options(precompiled_${name} PRIVATE -fpch-codegen -ffunction-sections -fvisibility-inlines-hidden)
    target_link_options(precompiled_${name} INTERFACE -Wl,--gc-sections)
    set_source_files_properties(${source} PROPERTIES COMPILE_OPTIONS "-Xclang;-building-pch-with-obj")
  endif()
endfunction()

# Which files are compiled together: those of a folder, or of a whole storey that has many small folders. A feature keeps to itself.
function(room_of result file)
  if(CMAKE_BUILD_TYPE STREQUAL Release AND file MATCHES "^.*/spare/")
    # what the game leaves out is a room of its own
  elseif(NOT file MATCHES "^(game/(events|social|modes)/[^/]+|game/[^/]+|foundation|match3|platform)/")
    string(REGEX MATCH "^.*/" CMAKE_MATCH_0 ${file})
  endif()
  set(${result} ${CMAKE_MATCH_0} PARENT_SCOPE)
endfunction()

# The .cpp files below a folder, joined into batches; most of the time goes into headers. So two files of one room must not give one name
# to different things, not even in their unnamed namespaces. A file's name decides its batch, and their number only doubles: a new file
# leaves the others' in the cache. Who works on a file waits for some eight. Who plays waits once, and for everything: the release joins
# four such batches, and leaves out what lies in spare/.
function(sources_of result folder)
  cmake_parse_arguments(PARSE_ARGV 2 arg "" EXCEPT "")
  file(GLOB_RECURSE files RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  if(arg_EXCEPT)
    list(FILTER files EXCLUDE REGEX "^${arg_EXCEPT}/")
  endif()
  set(files_together 8)
  if(CMAKE_BUILD_TYPE STREQUAL Release)
    set(files_together 32)
    if(NOT folder MATCHES "/spare$")
      list(FILTER files EXCLUDE REGEX "/spare/")
    endif()
  endif()
  if(NOT UNITY)
    set(${result} ${files} PARENT_SCOPE)
    return()
  endif()

  foreach(file ${files})
    room_of(room ${file})
    list(APPEND in_${room} ${file})
  endforeach()
  set(batches)
  foreach(file ${files})
    room_of(room ${file})
    list(LENGTH in_${room} count)
    math(EXPR wanted "${count} / ${files_together}")
    set(number 1)
    while(number LESS wanted)
      math(EXPR number "2 * ${number}")
    endwhile()
    string(MD5 hash ${file})
    string(SUBSTRING ${hash} 0 6 hash)
    math(EXPR number "0x${hash} % ${number}")
    string(REPLACE / _ batch ${room}${number})
    list(APPEND batches ${batch})
    string(APPEND text_${batch} "#include \"${file}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES batches)
  set(sources)
  foreach(batch ${batches})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/${batch}.cpp CONTENT "${text_${batch}}")
    list(APPEND sources ${CMAKE_BINARY_DIR}/batches/${batch}.cpp)
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# Only what computes boards and draws frames is worth much code: the rest waits for the player, and is compiled to be small. For a first
# start and for the tests it is not optimised at all, which saves half of the compiler's time.
function(prefer_small_code)
  if(NOT CMAKE_BUILD_TYPE STREQUAL Release AND NOT HURRY)
    return()
  endif()
  set(options "-O2;-fno-unroll-loops;-fno-vectorize;-fno-slp-vectorize;-mllvm;-inline-threshold=20")
  if(HURRY) # the precompiled headers are the others', and say that they are optimised
    set(options "-O0;-Xclang;-fno-validate-pch")
  endif()
  foreach(source ${ARGN})
    string(REPLACE ${CMAKE_BINARY_DIR}/batches/ "" name ${source})
    if(NOT name MATCHES "^(engine|foundation|match3|game[_/](data|levels|rules|boosters|play)|tools[_/](levels|solver))[_/]"
       OR name MATCHES "^engine[_/](net|store|sdk)[_/]")
      set_source_files_properties(${source} PROPERTIES COMPILE_OPTIONS "${options}")
    endif()
  endforeach()
endfunction()

# A main folder is an object library, so that classes which register themselves are always linked.
set(PROGRAM precompiled_core precompiled_stage)
function(add_folder name header)
  sources_of(sources ${name} ${ARGN})
  if(NOT sources)
    return()
  endif()
  prefer_small_code(${sources})
  add_library(${name}_folder OBJECT ${sources})
  target_link_libraries(${name}_folder PRIVATE common)
  target_precompile_headers(${name}_folder REUSE_FROM precompiled_${header})
  set(PROGRAM ${PROGRAM} ${name}_folder PARENT_SCOPE)
endfunction()

# A program that has all the main folders in it.
function(add_program name header)
  add_executable(${name} ${ARGN})
  set(libraries ${PROGRAM} precompiled_${header})
  list(REMOVE_DUPLICATES libraries)
  target_link_libraries(${name} PRIVATE ${libraries} common)
  target_precompile_headers(${name} REUSE_FROM precompiled_${header})
endfunction()
