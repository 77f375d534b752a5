# What `cmake --install` lays out. The game finds its files from where its program is, so the whole may be moved.
set(icon ${CMAKE_BINARY_DIR}/marzipan-meadow.svg)
file(GLOB looks CONFIGURE_DEPENDS assets/art/looks/*.xml)
add_custom_command(OUTPUT ${icon}
  COMMAND pack_art --plain ${CMAKE_SOURCE_DIR}/assets/art ${CMAKE_SOURCE_DIR}/assets/art/icons/AppIcon.svg ${icon}
  DEPENDS pack_art assets/art/icons/AppIcon.svg ${looks} COMMENT "Writing the icon" VERBATIM)
add_custom_target(icon DEPENDS ${icon})
add_dependencies(play icon)

# The names of functions stay behind, in a file of the build's id, with which an installed game's log is read (see README.md).
install(PROGRAMS $<TARGET_FILE:play> DESTINATION bin RENAME marzipan-meadow)
install(CODE "
  execute_process(COMMAND \"${CMAKE_READELF}\" -n \"$<TARGET_FILE:play>\" OUTPUT_VARIABLE notes)
  if(notes MATCHES \"Build ID: (........)\")
    file(MAKE_DIRECTORY \"${CMAKE_BINARY_DIR}/symbols\")
    execute_process(COMMAND \"${CMAKE_OBJCOPY}\" --only-keep-debug \"$<TARGET_FILE:play>\"
      \"${CMAKE_BINARY_DIR}/symbols/\${CMAKE_MATCH_1}\" COMMAND_ERROR_IS_FATAL ANY)
  endif()
  execute_process(COMMAND \"${CMAKE_STRIP}\" \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/bin/marzipan-meadow\" COMMAND_ERROR_IS_FATAL ANY)")
set(share share/marzipan-meadow)
# What an older version had there would take room, and its levels would be found first. The player's own data may lie beside them.
install(CODE "
  file(REMOVE_RECURSE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${share}/assets\" \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${share}/built_assets\")")
install(DIRECTORY assets DESTINATION ${share} REGEX "/assets/(art|sounds|objects|levels/MASTER/[0-9][^/]*|levels/sketches)$" EXCLUDE
        PATTERN *.svg EXCLUDE PATTERN boards.png EXCLUDE PATTERN README.md EXCLUDE)
install(FILES assets/art/looks/Palette.xml DESTINATION ${share}/assets/art/looks) # the texts' colours too
install(DIRECTORY ${BUILT_ASSETS} DESTINATION ${share} REGEX "/(levels|made|rendered)$" EXCLUDE) # these only tell the build when it was
install(FILES ${icon} DESTINATION share/icons/hicolor/scalable/apps)
# the prefix is known only now, and need not be on the player's PATH
install(CODE "
  get_filename_component(prefix \"\${CMAKE_INSTALL_PREFIX}\" ABSOLUTE)
  configure_file(\"${CMAKE_SOURCE_DIR}/app/marzipan-meadow.desktop.in\" \"${CMAKE_BINARY_DIR}/marzipan-meadow.desktop\" @ONLY)")
install(FILES ${CMAKE_BINARY_DIR}/marzipan-meadow.desktop DESTINATION share/applications)
