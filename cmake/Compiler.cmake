option(SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(FUZZ "Build the fuzzers of the readers" OFF)
option(HURRY "Optimise only what computes boards and draws frames, and leave out the slowest checks of the sanitizers" OFF)
set(BUILD_TARGET Android CACHE STRING "The system that the game believes it is made for: Android, IOS, OSX, Windows or Linux")
if(NOT BUILD_TARGET STREQUAL Android)
  add_compile_definitions(BUILD_TARGET=${BUILD_TARGET})
endif()

add_compile_options(-Wall -Wextra -Werror -Wno-unused-parameter -Wno-missing-field-initializers -Wno-deprecated-declarations -fno-math-errno)
# without separate segments, mold 1.10 now and then links a program that cannot be loaded
add_link_options(-fuse-ld=mold -Wl,-z,separate-loadable-segments)
if(CMAKE_BUILD_TYPE STREQUAL Release) # what nobody calls is dropped, and functions of the same code become one
  add_compile_options(-ffunction-sections -fdata-sections)
  add_compile_definitions(FMT_CONSTEVAL=) # the tests' build has checked the formats
  add_link_options(-Wl,--gc-sections -Wl,--icf=safe -Wl,--build-id)
endif()
if(SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  if(HURRY)
    # Asked at every use of a pointer, with words for each place, these two were a third of the program.
    # A null pointer ends it without words, but with its place, since no two checks share a trap; the other presets look for both.
    add_compile_options(-fno-sanitize=alignment -fsanitize-trap=null "SHELL:-mllvm -ubsan-unique-traps")
  endif()
endif()
if(FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
endif()

# Nothing that is compiled says where the work tree lies, so that all work trees share one cache.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -ffile-prefix-map=../../=)
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile)
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()
