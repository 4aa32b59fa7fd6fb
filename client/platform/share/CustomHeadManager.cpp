/*
 * Moves portraits between the phone's photo, the cloud storage behind an Android plugin, a local
 * folder and memory. LoadCustomHead starts it: an entry in m_textureMaps, keyed by file name,
 * stands for a load under way until it has its texture. Only the request that creates the entry
 * starts a file read or a download; later ones just queue their callbacks. A download comes back
 * through DownLoadComplete, then LoadTexture decodes the file and Show serves the queue. Where a
 * load fails, the entry is erased, since one left without a texture would block further tries.
 */
#include "client/platform/share/CustomHeadManager.h"

#include "client/core/base/OwnChannel.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/Android.h"
#include "client/platform/sdk/ZkSDKCallback.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebPicture.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/web/Web.h"

namespace Ombrin {

using engine::Bind;
using engine::LogInfo;

namespace {

constexpr const char* StoragePlugin = "com.lumadrin.headimg.MainActivity";

std::string Folder() {
    return ResourcePath::persistentDataPath() + "/head";
}

std::string PhotoPath() {
    return Folder() + "/image.jpg";
}

// Without the portrait id, so a role has one object and a new upload goes to the same key: game 3
// and role 42 give "3_42_head.jpg".
std::string KeyOf(int role) {
    return engine::Format("{0}_{1}_head.jpg", ServerManager::instance().gameId, role);
}

// Portrait ids come from the server, and others' too. Nothing for one that is no name.
std::string FileOf(int role, const std::string& portrait) {
    // Game 3, role 42 and portrait "a7" give "3_42_a7_head.jpg". An id with a slash or backslash
    // could lead out of the folder and gives an empty name.
    const bool isName = !portrait.empty() && portrait.find_first_of("/\\") == std::string::npos;
    return isName ? engine::Format("{0}_{1}_{2}_head.jpg", ServerManager::instance().gameId, role, portrait) : "";
}

// Names reported by the phone come through here as well, not only those from FileOf, so the slash
// is looked for again. A refused name gives an empty path.
std::string PathOf(const std::string& fileName) {
    return fileName.find('/') == std::string::npos ? engine::SafePath(Folder(), fileName).value_or("") : "";
}

}

CustomHeadManager::CustomHeadManager() {
    ZkSDKCallback& phone = ZkSDKCallback::InitCallback();
    phone.OnPhotoTaken = Bind(this, [this] { UploadCustomHead(); });
    // No rename: the plugin's file is expected under its final name.
    phone.OnPortraitDownloaded = Bind(this, [this](const std::string& name) { DownLoadComplete(name, false); });
}

void CustomHeadManager::InitCosXml(const std::string& app_id, const std::string& region, const std::string& bucket_name,
                                   const std::string& secret_id, const std::string& secret_key) {
    if (OwnChannel().ktappkey() == "0")
        return;
    // Set before the plugin is told, and kept even if that call fails. Uploads, downloads and
    // deletions all name this bucket.
    m_bucketName = bucket_name;
    engine::Guarded("InitCosXml",
                    [&] { Android::Tell(StoragePlugin, "InitCosXml", region, secret_id, secret_key, app_id); });
}

void CustomHeadManager::UploadCustomHead() const {
    LogInfo("UploadCustomHead");
    const UserEntity* const user = FindUser();
    if (user && engine::FileExists(PhotoPath()))
        Android::Tell(StoragePlugin, "Upload", m_bucketName, KeyOf(user->roleID()), PhotoPath());
}

void CustomHeadManager::OnUploaded(int code, const std::string& message) const {
    LogInfo("OnUploaded {0}  {1}", code, message);
    CallLuaMethodManager::OnCustomHeadUploaded();
}

void CustomHeadManager::CopyUserCustomHead(int role_id, const std::string& portrait_id) const {
    LogInfo("CopyUserCustomHead {0} {1}", role_id, portrait_id);
    // The copy has the very name that LoadCustomHead looks for, so it finds the file and needs no
    // download.
    const std::string copy = PathOf(FileOf(role_id, portrait_id));
    if (!copy.empty() && engine::FileExists(PhotoPath()))
        engine::CopyFile(PhotoPath(), copy);
}

void CustomHeadManager::DeleteObject() const {
    if (const UserEntity* const user = FindUser())
        Android::Tell(StoragePlugin, "DeleteObject", m_bucketName, KeyOf(user->roleID()));
}

void CustomHeadManager::LoadCustomHead(int role_id, const std::string& portrait_id, const TextureCallback& callback) {
    LogInfo("LoadCustomHead {0}, {1}", role_id, portrait_id);
    const std::string fileName = FileOf(role_id, portrait_id);
    // An empty name must not become a key, or all refused portraits would share one entry.
    if (fileName.empty())
        return;
    const auto [entry, isNew] = m_textureMaps.try_emplace(fileName);
    HeadTextureData& head = entry->second;
    if (head.texture) {
        // The lambda holds a reference of its own, so the texture outlives whatever the callback
        // does to the entry.
        engine::Guarded(callback.Name(), [&, texture = head.texture] { callback(texture); });
        return;
    }
    if (callback && std::find(head.call_backs.begin(), head.call_backs.end(), callback) == head.call_backs.end())
        head.call_backs.push_back(callback);
    // An old entry without a texture means that a load is under way, and its end will serve this
    // callback too.
    if (!isNew)
        return;
    // Comes after the callback is queued, so that a load which ends at once still finds it.
    // DownloadHead may erase the entry, so head must not be used after this.
    if (engine::FileExists(PathOf(fileName)))
        engine::StartTask(*this, LoadTexture(fileName));
    else
        DownloadHead(KeyOf(role_id), fileName);
}

void CustomHeadManager::Count(int role, const std::string& portrait, int change) {
    // Looked up with find, because an entry created here would look like a load under way and no
    // one would start the real one.
    if (const auto head = m_textureMaps.find(FileOf(role, portrait)); head != m_textureMaps.end())
        head->second.ref_count += change;
}

void CustomHeadManager::DownloadHead(const std::string& key, const std::string& fileName) {
    // The file is read once the phone reports that it is whole.
    const bool hasBegun = engine::Guarded("Download", [&] {
        engine::MakeFolder(Folder());
        Android::Tell(StoragePlugin, "Download", m_bucketName, key, Folder(), fileName);
    });
    // The waiting callbacks go with the entry, uncalled.
    if (!hasBegun)
        m_textureMaps.erase(fileName);
}

void CustomHeadManager::DownLoadComplete(const std::string& fileName, bool rename) {
    LogInfo("DownLoadComplete fileName = {0}, rename = {1}", fileName, rename);
    const std::string path = PathOf(fileName);
    if (rename && engine::FileExists(path + ".tmp"))
        engine::MoveFile(path + ".tmp", path);
    if (engine::FileExists(path)) {
        engine::StartTask(*this, LoadTexture(fileName));
        return;
    }
    engine::LogError("DownLoadComplete Not Exists ------> {0}", path);
    m_textureMaps.erase(fileName);
}

// The name is taken by value: the coroutine goes on after its caller has returned, when a
// reference could point to nothing.
engine::Task CustomHeadManager::LoadTexture(std::string fileName) {
    LogInfo("LoadTextureByWWW fileName = {0}", fileName);
    const engine::WebCall call = engine::Web::Start({.address = "file://" + PathOf(fileName)});
    co_await call;
    // Another player has made it.
    const engine::Delegate<void(const engine::Ref<engine::Texture2D>&)> show =
        engine::Bind(this, [this, fileName](const auto& texture) { Show(fileName, texture); });
    DecodeWebPicture(call.Result().body, fileName, show);
}

void CustomHeadManager::Show(const std::string& fileName, const engine::Ref<engine::Texture>& texture) {
    // Looked up by name again, since the entry may have been erased during the decoding.
    const auto entry = m_textureMaps.find(fileName);
    if (entry == m_textureMaps.end())
        return;
    entry->second.texture = texture;
    if (!texture) {
        engine::LogError("{0} texture null", fileName);
        m_textureMaps.erase(entry);
        return;
    }
    // The queue is emptied before anyone is called, so a callback may ask for portraits again
    // without disturbing this loop. The texture is already set, so such a request for this one is
    // answered at once.
    for (const TextureCallback& callback : std::exchange(entry->second.call_backs, {}))
        engine::Guarded(callback.Name(), [&] { callback(texture); });
}

}
