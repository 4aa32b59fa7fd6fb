# What the Windows build needs of its system, compiled for it and tried under Wine. Once is enough: other presets leave
# it out.
if(OMBRIN_SANITIZE OR CMAKE_BUILD_TYPE STREQUAL "Release")
    return()
endif()

find_program(OMBRIN_WINDOWS_COMPILER x86_64-w64-mingw32-g++-posix REQUIRED)
set(folder ${CMAKE_BINARY_DIR}/windows)
file(GLOB sources CONFIGURE_DEPENDS
    ${CMAKE_SOURCE_DIR}/client/platform/windows/*.cpp ${CMAKE_SOURCE_DIR}/client/platform/lobby/*.cpp)
file(GLOB headers CONFIGURE_DEPENDS
    ${CMAKE_SOURCE_DIR}/client/platform/windows/*.h ${CMAKE_SOURCE_DIR}/client/platform/lobby/*.h)
set(tests ${CMAKE_SOURCE_DIR}/tests/client/platform/windows)
set(compile ${OMBRIN_WINDOWS_COMPILER} -std=c++20 -O1 -static -Wall -Wextra -Werror -Wno-missing-field-initializers
    -I${CMAKE_SOURCE_DIR})

add_custom_command(OUTPUT ${folder}/WindowsTest.exe ${folder}/360GameLauncher.dll
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND ${compile} -o ${folder}/WindowsTest.exe ${tests}/WindowsTest.cpp ${sources} -luser32 -lshell32
    COMMAND ${compile} -shared -o ${folder}/360GameLauncher.dll ${tests}/Launcher.cpp
    DEPENDS ${tests}/WindowsTest.cpp ${tests}/Launcher.cpp ${sources} ${headers} VERBATIM)
add_custom_target(windows_tests ALL DEPENDS ${folder}/WindowsTest.exe)
add_test(NAME client/platform/windows COMMAND ${tests}/run-under-wine ${folder})
