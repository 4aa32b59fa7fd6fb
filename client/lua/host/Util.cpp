/*
 * Small helpers that scripts call for numbers, time, objects in the scene, digests and files. The
 * number functions share one conversion, and Int builds on Long. Object lookups answer a missing
 * start with an empty reference, whereas md5file and GetFileText throw when reading fails.
 */
#include "client/lua/host/Util.h"

#include "client/core/storage/Accounts.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"

namespace Voltis {

using engine::Ref;
using engine::Transform;
using engine::Value;
using Ombrin::ResourceConst;
using Ombrin::ResourcePath;

namespace {

// Text that spells no number counts as 0.
double NumberOf(const Value& value) {
    if (std::holds_alternative<std::string>(value.Get()))
        return engine::ParseNumber(value.Text()).value_or(0);
    return value.To<bool>() ? 1 : value.To<double>();
}

std::string ReadDescription(const char* name) {
    const std::string path =
        engine::Format("{0}/{1}/{2}", ResourceConst::PkgBundleFolder, ResourceConst::ConfigFolder, name);
    const auto file = engine::Resources::Load<engine::BytesAsset>(path);
    return file ? file->Bytes() : std::string();
}

}

std::int32_t Util::Int(const Value& value) {
    // Keeps the low 32 bits of a larger number: 4294967297 becomes 1.
    return static_cast<std::int32_t>(Long(value));
}

std::int64_t Util::Long(const Value& value) {
    // A 64-bit integer has more digits than a double.
    if (std::holds_alternative<std::int64_t>(value.Get()))
        return value.To<std::int64_t>();
    // Whole numbers in text are parsed directly, since a detour through a double would round those
    // above 2^53. Only what is no integer goes on to NumberOf.
    if (const auto whole = engine::ParseInteger(value.Text()))
        return *whole;
    return engine::WholeNumber(NumberOf(value));
}

float Util::Float(const Value& value) {
    const auto single = static_cast<float>(NumberOf(value));
    // 0.125 becomes 12.5, then 12, then 0.12, while 0.375 becomes 37.5, then 38, then 0.38. This
    // relies on the default rounding mode.
    return static_cast<float>(std::nearbyint(static_cast<double>(single) * 100) / 100);
}

std::string Util::Uid(const std::string& uid) {
    // "a_b_42" gives "42". Without "_" the position wraps around to 0 and the whole text comes
    // back.
    return uid.substr(uid.rfind('_') + 1);
}

std::int64_t Util::GetTime() {
    return engine::Clock::UnixMilliseconds();
}

std::int32_t Util::GetTimeStamp() {
    // The seconds fit into 32 bits until January 2038.
    return static_cast<std::int32_t>(GetTime() / 1000);
}

Ref<Transform> Util::TranChild(const Transform* start, const std::string& path) {
    return start ? start->Find(path) : Ref<Transform>();
}

Ref<Transform> Util::TranPeer(const Transform* start, const std::string& path) {
    // An object at the top has no parent, and TranChild then answers with an empty reference.
    return start ? TranChild(start->Parent(), path) : Ref<Transform>();
}

void Util::ClearChild(const Transform* parent) {
    // From the last to the first, so that the remaining indexes stay right even if a child leaves
    // its parent at once. No parent counts as no children.
    for (int i = parent ? parent->ChildCount() : 0; i-- > 0;)
        parent->Child(i).GetObject().Destroy();
}

std::string Util::md5(std::string_view source) {
    return engine::Md5Of(source);
}

std::string Util::md5file(const std::string& path) {
    std::string error;
    if (const auto digest = engine::Md5OfFile(path, &error))
        return *digest;
    throw std::runtime_error("md5file() fail, error:" + error);
}

std::string Util::GetSecurityMd5String(const std::string& user_name, const std::string& passwd) {
    return Ombrin::PasswordDigest(user_name, passwd);
}

bool Util::CheckAcountRight(std::string_view strAccount) {
    return Ombrin::IsAccountName(strAccount);
}

std::string Util::GetRelativePath() {
    return "file://" + ResourcePath::persistentBundlePath();
}

std::string Util::PBDataPath() {
    // With this load type the packs lie beside the packaged folder, otherwise in the persistent
    // one.
    if (ResourceConst::s_LoadType == Ombrin::ELoadType::ELoad_Resources)
        return engine::Format("{0}/../conf/{1}/", engine::Folders::Packaged(), ResourceConst::ConfigFolder);
    return ResourcePath::persistentConfPath() + "/";
}

std::string Util::GetFileText(const std::string& path) {
    std::string error;
    if (auto text = engine::ReadFile(path, &error))
        return std::move(*text);
    throw std::runtime_error(error);
}

std::string Util::ClientDescription() {
    return ReadDescription("client_desc.bin");
}

std::string Util::MessageDescription() {
    return ReadDescription("msg_desc.bin");
}

}
