# One set of flags for everything that is ours.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

find_program(OMBRIN_CCACHE ccache)
if(OMBRIN_CCACHE)
    # The base folder lets several checkouts share one cache; the sloppiness is what precompiled headers need.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${OMBRIN_CCACHE})
endif()

find_program(OMBRIN_MOLD mold)
if(OMBRIN_MOLD)
    add_link_options(-fuse-ld=mold)
endif()

if(OMBRIN_OPTIMISE_DEBUG)
    # -g1: what a trace needs. All that a debugger could want of the variables costs a quarter of the build.
    add_compile_options(-O1 -g1)
endif()

if(OMBRIN_SANITIZE)
    # -g1: line numbers are all that a report needs, and the build is half as large.
    add_compile_options(-fsanitize=${OMBRIN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer -O1 -g1)
    add_link_options(-fsanitize=${OMBRIN_SANITIZE})
endif()

add_library(ombrin_warnings INTERFACE)
target_compile_options(ombrin_warnings INTERFACE -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Werror
    # A record that names some of its members in braces means to leave out the others.
    -Wno-missing-field-initializers
    # g++ 12 reports these inside its own library when it optimises.
    -Wno-stringop-overflow -Wno-stringop-overread -Wno-restrict -Wno-array-bounds -Wno-maybe-uninitialized
    -Wno-dangling-pointer -Wno-free-nonheap-object
    # And this for references that are counted: it takes the last but one for the last.
    -Wno-use-after-free)
