#pragma once

#include "client/platform/android/Android.h"
#include "engine/frame/Task.h"

namespace Ombrin {

// Stands in for the Android side on a desktop and in tests. The application package is the packaged folder, with real
// files; device values are the engine's; and what only a phone can tell comes from the file "phone.json", by object and
// method:
//
//     {"activity": {"getGID": "12"}, "com.lumadrin.xj.xjplugintool.XjPluginTool": {"GetCpuTemp": "41.5"}}
class DesktopAndroid : public Android, public engine::Mortal {
public:
    using Method = std::function<engine::Value(const engine::ValueList& arguments)>;

    DesktopAndroid();

    engine::Value Call(const std::string& object, const std::string& method,
                       const engine::ValueList& arguments) override;

    // Adds a method, or puts another one in its place. It takes the arguments or nothing, and gives a value or nothing.
    template <class Function>
    void Set(const std::string& object, const std::string& method, Function function) {
        m_methods.insert_or_assign(object + "." + method, AsMethod(std::move(function)));
    }

private:
    template <class Function>
    static Method AsMethod(Function function) {
        if constexpr (std::is_invocable_v<Function>)
            return AsMethod([function](const engine::ValueList&) { return function(); });
        else if constexpr (std::is_void_v<std::invoke_result_t<Function, const engine::ValueList&>>)
            return [function](const engine::ValueList& arguments) { return function(arguments), engine::Value(); };
        else
            return [function](const engine::ValueList& arguments) { return engine::Value(function(arguments)); };
    }

    void AddFileMethods();
    void AddDeviceMethods();
    void AddActivityMethods();
    // Portraits: CloudStorage.cpp.
    void AddStorageMethods();
    engine::Task Upload(std::string address, std::string path);
    engine::Task Download(std::string address, std::string folder, std::string fileName);
    engine::Task Delete(std::string address);

    // By "object.method". Where there is none the answer comes from the file.
    std::map<std::string, Method> m_methods;
    // The paths of the last listing, within the package.
    std::vector<std::string> m_listed;
    std::string m_newestPicture;
    std::int32_t m_brightness = SystemBrightness;

    static constexpr std::int32_t SystemBrightness = 200;
};

}
