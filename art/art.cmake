# The painter, and the pictures it makes into <build folder>/art. It is always built with -O2 and without debug
# lines, so that both kinds of build, and every working copy, find the same pictures in the cache.
pkg_check_modules(libpng REQUIRED IMPORTED_TARGET GLOBAL libpng)
find_package(nlohmann_json REQUIRED)

file(GLOB_RECURSE recipes CONFIGURE_DEPENDS content/*Art.cpp gui/*Art.cpp stages/*Art.cpp tool/*Art.cpp)
file(GLOB own CONFIGURE_DEPENDS art/*.cpp)
list(FILTER own EXCLUDE REGEX "/(painter|Contact)\\.cpp$")
add_library(pictured OBJECT ${own} art/palettes/Palettes.cpp ${recipes})
add_executable(painter art/painter.cpp art/Contact.cpp)
foreach(target pictured painter)
    target_compile_options(${target} PRIVATE ${strict} -O2 -g0)
    target_link_libraries(${target} PRIVATE PkgConfig::libpng nlohmann_json::nlohmann_json Threads::Threads)
endforeach()
target_link_libraries(painter PRIVATE pictured)

set(objects ${CMAKE_BINARY_DIR}/art/.objects)
file(GENERATE OUTPUT ${objects} CONTENT "$<JOIN:$<TARGET_OBJECTS:pictured>,\n>\n")
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/art/.painted
    COMMAND painter --into ${CMAKE_BINARY_DIR}/art ${objects}
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/art/.painted
    DEPENDS painter VERBATIM)
add_custom_target(pictures DEPENDS ${CMAKE_BINARY_DIR}/art/.painted)
