#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/graphics/Texture.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Single files and pictures that scripts and panels ask for.
class DownLoadMgr : public SingletonBase<DownLoadMgr> {
public:
    static DownLoadMgr& instance() { return GetInstance(); }

    // Brings a file into the folder of the player's data, under the name that its address ends with. One that is there
    // already, and whose stored version is this one, is left alone. Only type 1 downloads.
    void DownLoad(int down_type, const std::string& path, int version, engine::Delegate<void(bool)> call_back);
    void DownloadImage(const std::string& url,
                       engine::Delegate<void(bool, const engine::Ref<engine::Texture2D>&)> callback);

private:
    // The same file may come twice at once.
    int m_downloads = 0;
};

}
