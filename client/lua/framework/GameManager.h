#pragma once

#include "client/core/framework/Facade.h"
#include "client/lua/framework/ThreadManager.h"
#include "engine/base/Setting.h"
#include "engine/frame/Task.h"

namespace Voltis {

// The framework's own way to install and update the scripts. The client has another one and adds this component
// nowhere; it serves scenes that run the framework alone.
//
// Its files lie in the folder "lua" of the packages, listed in "files.txt" by lines of "name|MD5".
class GameManager : public Core::Manager {
public:
    // The scripts run.
    static inline engine::Setting<bool> initialize{false};

    void Started() override;
    void Destroyed() override;

    // Copies the packaged files out, unless that was done, and then updates them.
    void CheckExtractResource();
    void OnInitialize();
    void ResourceInitedEnd() { OnInitialize(); }

private:
    struct ListedFile {
        std::string name, md5;
    };

    static std::vector<ListedFile> ReadList(std::string_view text);
    void Note(const char* message, const std::string& text);
    engine::Task OnExtractResource();
    engine::Task OnUpdateResource();
    void OnUpdateFailed(const std::string& file);

    void BeginDownload(const std::string& address, const ListedFile& file);

    // Whether each one came.
    std::map<std::string, bool> m_downloadFiles;
};

}
