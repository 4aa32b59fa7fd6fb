#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/frame/Task.h"
#include "engine/graphics/Texture.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Portraits that players have made of themselves. Each is an object in the operator's cloud storage, by its role, and a
// file on every device that shows it, which is named after the portrait too: so a new one is fetched anew.
class CustomHeadManager : public SingletonBase<CustomHeadManager> {
public:
    using TextureCallback = engine::Delegate<void(const engine::Ref<engine::Texture>&)>;

    // From now on it hears of the phone's photos and downloads.
    CustomHeadManager();

    // Where the objects lie; the key comes from the scripts and goes no farther than the phone's plugin. Channels
    // without cloud portraits ignore it.
    void InitCosXml(const std::string& app_id, const std::string& region, const std::string& bucket_name,
                    const std::string& secret_id, const std::string& secret_key);

    // The photo that the phone has left becomes the player's portrait; the scripts hear of its arrival.
    void UploadCustomHead() const;
    void OnUploaded(int code, const std::string& message) const;
    // The same photo for this device, without a download.
    void CopyUserCustomHead(int role_id, const std::string& portrait_id) const;
    void DeleteObject() const;

    // The callback has it at once when it is there, else once it is. When it can't be had nobody is called, and the
    // next one who asks tries again.
    void LoadCustomHead(int role_id, const std::string& portrait_id, const TextureCallback& callback);
    // How many show it.
    void AddRefCount(int role_id, const std::string& portrait_id) { Count(role_id, portrait_id, 1); }
    void CutRefCount(int role_id, const std::string& portrait_id) { Count(role_id, portrait_id, -1); }
    // What the phone has fetched.
    void DownLoadComplete(const std::string& fileName, bool rename);

private:
    struct HeadTextureData {
        engine::Ref<engine::Texture> texture;
        int ref_count = 0;
        std::vector<TextureCallback> call_backs;
    };

    void Count(int role, const std::string& portrait, int change);
    void DownloadHead(const std::string& key, const std::string& fileName);
    engine::Task LoadTexture(std::string fileName);
    void Show(const std::string& fileName, const engine::Ref<engine::Texture>& texture);

    std::map<std::string, HeadTextureData> m_textureMaps;
    // A setting of the operator's; the scripts name another one.
    std::string m_bucketName = "qmxr";
};

}
