# LuaJIT and the native libraries that scripts expect, as one target to link.
find_path(LUAJIT_INCLUDE lua.hpp PATH_SUFFIXES luajit-2.1 REQUIRED)
find_library(LUAJIT_LIBRARY luajit-5.1 REQUIRED)

add_library(lua_with_libraries INTERFACE)
target_include_directories(lua_with_libraries SYSTEM INTERFACE ${LUAJIT_INCLUDE})
foreach(name cjson lpeg socket mime)
    find_library(LUA_${name}_LIBRARY liblua5.1-${name}.a REQUIRED)
    target_link_libraries(lua_with_libraries INTERFACE ${LUA_${name}_LIBRARY})
endforeach()
target_link_libraries(lua_with_libraries INTERFACE ${LUAJIT_LIBRARY})
