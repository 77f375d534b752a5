# What the build makes of assets/. Each of these programs draws or renders only what has changed.
set(BUILT_ASSETS ${CMAKE_BINARY_DIR}/built_assets)
if(DEFINED ENV{XDG_CACHE_HOME})
  set(caches $ENV{XDG_CACHE_HOME})
else()
  set(caches $ENV{HOME}/.cache)
endif()
set(ASSET_CACHE ${caches}/marzipan-meadow-build CACHE PATH "Where all presets and work trees keep the sprites and sounds that they have made")

function(add_asset_program name)
  add_executable(${name} ${ARGN})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_options(${name} PRIVATE -O2 -fno-sanitize=all)
  target_link_options(${name} PRIVATE -fno-sanitize=all)
endfunction()

# The files that these patterns name, and a list of them: that one is newer also when a file has gone, and what was made of it has to go too.
macro(find_assets name)
  file(GLOB_RECURSE ${name} CONFIGURE_DEPENDS ${ARGN})
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.txt CONTENT "${${name}}")
  list(APPEND ${name} ${CMAKE_BINARY_DIR}/${name}.txt)
endmacro()

# Solid things: their meshes, and their pictures for the atlas.
add_asset_program(make_objects tools/assets/MakeObjects.cpp tools/assets/Sculpture.cpp tools/assets/Surface.cpp)
target_link_libraries(make_objects PRIVATE PkgConfig::ART fmt::fmt)
file(GLOB sculptor tools/assets/Sculpture.* tools/assets/Surface.* tools/assets/MakeObjects.cpp engine/drawing/MeshFile.h)
find_assets(objects assets/objects/*.object)
add_custom_command(OUTPUT ${BUILT_ASSETS}/objects/made
  COMMAND make_objects ${CMAKE_SOURCE_DIR}/assets/objects ${CMAKE_SOURCE_DIR}/assets/art/looks/Palette.xml ${BUILT_ASSETS}/objects
    ${CMAKE_BINARY_DIR}/objects ${ASSET_CACHE} ${sculptor}
  COMMAND ${CMAKE_COMMAND} -E touch ${BUILT_ASSETS}/objects/made
  DEPENDS make_objects ${objects} assets/art/looks/Palette.xml COMMENT "Making the objects" VERBATIM)

add_custom_target(objects DEPENDS ${BUILT_ASSETS}/objects/made)

add_asset_program(pack_art tools/assets/PackArt.cpp)
target_link_libraries(pack_art PRIVATE PkgConfig::ART fmt::fmt)
find_assets(art assets/art/*.svg assets/art/*.xml)
foreach(file ${art}) # the packer says it too, but after much else was built
  if(NOT file MATCHES "svg$")
    continue()
  endif()
  get_filename_component(folder ${file} DIRECTORY)
  get_filename_component(folder ${folder} NAME)
  get_filename_component(name ${file} NAME_WLE)
  if(folder MATCHES "^[A-Z]")
    set(name ${folder}/${name})
  endif()
  if(DEFINED sprite-${name})
    message(FATAL_ERROR "Two sprites have one name: ${file} and ${sprite-${name}}")
  endif()
  set(sprite-${name} ${file})
endforeach()
add_custom_command(OUTPUT ${BUILT_ASSETS}/atlas/index.txt
  COMMAND pack_art ${CMAKE_SOURCE_DIR}/assets/art ${BUILT_ASSETS}/atlas ${ASSET_CACHE} ${CMAKE_BINARY_DIR}/objects
  DEPENDS pack_art ${art} ${BUILT_ASSETS}/objects/made COMMENT "Packing the art" VERBATIM)

add_asset_program(render_sounds tools/assets/RenderSounds.cpp tools/assets/Synth.cpp)
target_link_libraries(render_sounds PRIVATE PkgConfig::SOUND fmt::fmt)
file(GLOB synth tools/assets/Synth* tools/assets/RenderSounds.cpp)
find_assets(sounds assets/sounds/*.sound)
add_custom_command(OUTPUT ${BUILT_ASSETS}/sounds/rendered
  COMMAND render_sounds ${CMAKE_SOURCE_DIR}/assets/sounds ${BUILT_ASSETS}/sounds ${ASSET_CACHE} ${synth}
  COMMAND ${CMAKE_COMMAND} -E touch ${BUILT_ASSETS}/sounds/rendered
  DEPENDS render_sounds ${sounds} COMMENT "Rendering the sounds" VERBATIM)

# The packer knows the rules of the board and no screen: a changed screen would have it linked anew, before the programs that wait for it.
# The levels are packed again only when they, or the code that writes them, have changed.
set(rules "$<FILTER:$<TARGET_OBJECTS:game_folder>,INCLUDE,game_folder.*/game[_/](data|levels|analytics|ui|app|rules)[_/]>")
add_executable(pack_levels tools/assets/PackLevels.cpp tools/assets/CheckCup.cpp tools/levels/LevelPacker.cpp ${rules})
target_link_libraries(pack_levels PRIVATE ${BELOW_GAME} precompiled_game common)
target_precompile_headers(pack_levels REUSE_FROM precompiled_stage)
find_assets(levels assets/levels/* assets/AssetBundles.json assets/MarshmallowCup*.json match3/formats/* tools/levels/LevelPacker.* tools/assets/PackLevels.cpp)
add_custom_command(OUTPUT ${BUILT_ASSETS}/levels
  COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:pack_levels> ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/packed_levels ${BUILT_ASSETS}
  COMMAND ${CMAKE_COMMAND} -E touch ${BUILT_ASSETS}/levels
  DEPENDS ${levels} COMMENT "Packing the levels" VERBATIM)

# No box of sweets is shipped that could not be won.
add_executable(check_sweets bench/match3d/sweets/Check.cpp game/modes/match3d/Level.cpp game/modes/match3d/SizeData.cpp)
target_link_libraries(check_sweets PRIVATE ${BELOW_GAME} common)
target_precompile_headers(check_sweets REUSE_FROM precompiled_stage)
find_assets(boxes assets/sweets/*.json)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/sweets_checked
  COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:check_sweets> ${CMAKE_SOURCE_DIR}/assets ${BUILT_ASSETS}
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/sweets_checked
  DEPENDS ${boxes} ${BUILT_ASSETS}/objects/made COMMENT "Checking the boxes of sweets" VERBATIM)

add_custom_target(assets DEPENDS ${BUILT_ASSETS}/atlas/index.txt ${BUILT_ASSETS}/sounds/rendered ${BUILT_ASSETS}/levels ${CMAKE_BINARY_DIR}/sweets_checked)
