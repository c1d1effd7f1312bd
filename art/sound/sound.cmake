# The composer and what it makes: build/KIND/sound with its table sounds.json.
pkg_check_modules(composer REQUIRED IMPORTED_TARGET vorbisenc vorbisfile vorbis ogg yaml-cpp zlib)
file(GLOB composer_sources CONFIGURE_DEPENDS art/sound/*.cpp)
add_executable(composer ${composer_sources})
# The composer is the same program in every kind of build, as its own bytes are part of the key in its cache.
target_compile_options(composer PRIVATE ${strict} -O2 -ffast-math -g0)
target_link_options(composer PRIVATE -s)
target_link_libraries(composer PRIVATE PkgConfig::composer Threads::Threads)

set(recipes)
foreach(folder content gui stages systems)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.sounds.yaml ${folder}/*.music.yaml)
    list(APPEND recipes ${found})
endforeach()
add_custom_command(
    OUTPUT sound/sounds.json
    COMMAND composer make sound ${CMAKE_SOURCE_DIR}
    DEPENDS composer art/sound/Instruments.yaml ${recipes})
add_custom_target(sounds DEPENDS sound/sounds.json)
