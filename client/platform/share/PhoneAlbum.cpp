/*
 * Puts a copy of a file into the phone's album under a name made from the local time.
 */
#include "client/platform/share/PhoneAlbum.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/PluginTool.h"
#include "engine/base/Format.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

bool SaveToAlbum(const std::string& path, const std::string& name, const char* ending, int message) {
    const std::tm now = engine::Clock::LocalDate();
    // tm_year counts from 1900 and tm_mon from 0. The numbers are not padded, so minute 7 is
    // written as 7.
    const std::string copy = engine::Format("{0}_{1}_{2}_{3}_{4}_{5}_{6}{7}", name, now.tm_year + 1900, now.tm_mon + 1,
                                            now.tm_mday, now.tm_hour, now.tm_min, now.tm_sec, ending);
    if (!engine::FileExists(path) || !PluginTool::instance().SavePhoto2Album(path, copy))
        return false;
    CallLuaMethodManager::ParseMsgCode(message);
    return true;
}

}
