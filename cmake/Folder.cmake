# ombrin_folder(engine/object DEPENDS engine/base LINK glm::glm TEST_DEPENDS engine/files)
#
# Makes one static library of the .cpp files in a folder, `engine_object` here, and, where they exist, one test
# program of tests/<folder>/*.cpp and one benchmark program of benchmarks/<folder>/*.cpp.
#
# What stands after INSIDE is for its .cpp files alone: who depends on the folder does not see it.
#
# With FOLDERS base kinds ... the folders of these names below it belong to it too; they all know each other.
#
# Headers are included by their path from the root, "engine/object/Ref.h". Each library sees only the folders that
# it depends on: every folder gets an include root of its own that holds nothing but a link to it.

find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)

# All benchmark programs, without any test.
add_custom_target(benchmarks)

function(ombrin_target_of folder out)
    string(REPLACE "/" "_" target ${folder})
    set(${out} ${target} PARENT_SCOPE)
endfunction()

function(ombrin_targets_of out)
    set(targets)
    foreach(folder IN LISTS ARGN)
        ombrin_target_of(${folder} target)
        list(APPEND targets ${target})
    endforeach()
    set(${out} ${targets} PARENT_SCOPE)
endfunction()

function(ombrin_include_root folder out)
    ombrin_target_of(${folder} target)
    set(root ${CMAKE_BINARY_DIR}/include/${target})
    get_filename_component(parent ${root}/${folder} DIRECTORY)
    file(MAKE_DIRECTORY ${parent})
    if(NOT EXISTS ${root}/${folder})
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${root}/${folder} SYMBOLIC)
    endif()
    set(${out} ${root} PARENT_SCOPE)
endfunction()

# The .cpp files of a folder and of the named folders below it.
function(ombrin_files out folder)
    set(patterns ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    foreach(below IN LISTS ARGN)
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/${folder}/${below}/*.cpp)
    endforeach()
    file(GLOB files CONFIGURE_DEPENDS ${patterns})
    set(${out} ${files} PARENT_SCOPE)
endfunction()

function(ombrin_folder folder)
    cmake_parse_arguments(ARG "" "" "DEPENDS;FOLDERS;INSIDE;LINK;TEST_DEPENDS" ${ARGN})
    ombrin_target_of(${folder} target)
    ombrin_targets_of(depends ${ARG_DEPENDS})
    ombrin_targets_of(inside ${ARG_INSIDE})
    ombrin_targets_of(test_depends ${ARG_TEST_DEPENDS})
    ombrin_include_root(${folder} root)

    ombrin_files(sources ${folder} ${ARG_FOLDERS})
    if(sources)
        add_library(${target} STATIC ${sources})
        target_include_directories(${target} PUBLIC ${root})
        target_link_libraries(${target} PUBLIC ${depends} ${ARG_LINK} PRIVATE ${inside} ombrin_warnings)
        ombrin_precompile(${target})
    else()
        add_library(${target} INTERFACE)
        target_include_directories(${target} INTERFACE ${root})
        target_link_libraries(${target} INTERFACE ${depends} ${ARG_LINK})
    endif()

    ombrin_files(tests tests/${folder} ${ARG_FOLDERS})
    if(tests)
        add_executable(${target}_tests ${tests})
        target_link_libraries(${target}_tests PRIVATE ${target} ${test_depends} tests_support_folders ombrin_warnings GTest::gmock GTest::gtest_main)
        ombrin_precompile(${target}_tests TESTS)
        add_test(NAME ${folder} COMMAND ${target}_tests)
    endif()

    ombrin_files(benchmarks benchmarks/${folder} ${ARG_FOLDERS})
    if(benchmarks AND NOT OMBRIN_SANITIZE)
        add_executable(${target}_benchmarks ${benchmarks})
        target_link_libraries(${target}_benchmarks PRIVATE ${target} ${test_depends} tests_support_folders ombrin_warnings benchmark::benchmark_main)
        ombrin_precompile(${target}_benchmarks)
        add_test(NAME benchmarks/${folder} COMMAND ${target}_benchmarks --benchmark_min_time=0.001)
        add_dependencies(benchmarks ${target}_benchmarks)
    endif()
endfunction()

# Headers that nearly every file reads, compiled once for all: the standard ones, and for tests also GoogleMock.
function(ombrin_precompile target)
    cmake_parse_arguments(ARG "TESTS" "" "" ${ARGN})
    set(set ombrin_standard)
    set(headers <algorithm> <array> <chrono> <cstdint> <functional> <map> <memory> <optional> <set> <string> <string_view>
        <unordered_map> <utility> <variant> <vector>)
    if(ARG_TESTS)
        set(set ombrin_standard_for_tests)
        list(APPEND headers <gmock/gmock.h> <gtest/gtest.h>)
    endif()
    if(NOT TARGET ${set})
        file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/standard.cpp CONTENT "")
        add_library(${set} STATIC ${CMAKE_BINARY_DIR}/standard.cpp)
        target_precompile_headers(${set} PRIVATE ${headers})
        if(ARG_TESTS)
            target_link_libraries(${set} PRIVATE GTest::gmock)
        endif()
    endif()
    target_precompile_headers(${target} REUSE_FROM ${set})
endfunction()
