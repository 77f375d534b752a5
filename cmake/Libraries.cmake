find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(Boost 1.81 REQUIRED COMPONENTS json)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(LIBRARIES REQUIRED IMPORTED_TARGET
  sdl2 epoxy freetype2 harfbuzz fontconfig libunibreak pugixml libcurl libpng libwebp sqlite3 zlib)
pkg_check_modules(BULLET REQUIRED IMPORTED_TARGET bullet) # in single precision, as its flags say
pkg_check_modules(FRIBIDI REQUIRED IMPORTED_TARGET fribidi)
pkg_check_modules(OPUSFILE REQUIRED IMPORTED_TARGET opusfile)
pkg_check_modules(ART REQUIRED IMPORTED_TARGET librsvg-2.0 cairo pugixml libwebp)
pkg_check_modules(SOUND REQUIRED IMPORTED_TARGET libopusenc)

add_library(common INTERFACE)
target_include_directories(common INTERFACE ${CMAKE_SOURCE_DIR})
target_link_libraries(common INTERFACE PkgConfig::LIBRARIES fmt::fmt OpenSSL::SSL OpenSSL::Crypto Boost::json $<LINK_ONLY:PkgConfig::BULLET>
  $<LINK_ONLY:PkgConfig::FRIBIDI> $<LINK_ONLY:PkgConfig::OPUSFILE>)
