# LuaJIT, and the native libraries that scripts expect beside it.
find_path(LUAJIT_INCLUDE lua.hpp PATH_SUFFIXES luajit-2.1 REQUIRED)
find_library(LUAJIT_LIBRARY luajit-5.1 REQUIRED)
add_library(luajit INTERFACE)
target_include_directories(luajit SYSTEM INTERFACE ${LUAJIT_INCLUDE})
target_link_libraries(luajit INTERFACE ${LUAJIT_LIBRARY})

add_library(lua_libraries INTERFACE)
foreach(name cjson lpeg socket mime)
    find_library(LUA_${name}_LIBRARY liblua5.1-${name}.a REQUIRED)
    target_link_libraries(lua_libraries INTERFACE ${LUA_${name}_LIBRARY})
endforeach()
target_link_libraries(lua_libraries INTERFACE luajit)
# See client/lua/libraries/LuaLibraries.cpp.
target_link_options(lua_libraries INTERFACE LINKER:--wrap=fpconv_g_fmt)
