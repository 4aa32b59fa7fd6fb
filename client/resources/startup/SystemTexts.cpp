/*
 * Supplies the texts for the time before configurations are loaded, and the questions built from
 * them. Load parses the built-in asset on first use and keeps it in a service; the lookups go
 * through it. AskToRetry turns the two buttons of the dialog into something a coroutine can wait
 * for.
 */
#include "client/resources/startup/SystemTexts.h"

#include "client/core/base/RootUtility.h"
#include "client/core/utilities/CommonUtilities.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/runtime/Runtime.h"

namespace Ombrin {

namespace {

// The enum in the header is made from the same list, so a type's value is also the index of its
// name here.
#define TEXT(name) "ESystemText_" #name,
constexpr const char* Names[] = {
#include "client/resources/startup/SystemTexts.inc"
};
#undef TEXT

// Asked for again for as long as there are none.
struct Texts {
    std::optional<engine::Json> json;
};

const engine::Json& Load() {
    auto& json = engine::Service<Texts>::Get().json;
    // A failed attempt leaves json empty, so the next lookup tries again.
    if (!json && engine::PackageStore::Find("resources")) {
        if (const auto asset = engine::Resources::Load<engine::TextAsset>("system_static_string"))
            json = engine::Json::Parse(asset->Text());
    }
    // Static, because a reference to it is returned.
    static const engine::Json none;
    return json ? *json : none;
}

engine::Task Quit() {
    co_await engine::RealSeconds(0.2);
    engine::Runtime::Quit();
}

}

std::string GetSystemStaticStrings(ESystemTextType type) {
    const auto place = static_cast<std::size_t>(type);
    return place < std::size(Names) ? GetSystemStaticStrings(Names[place]) : "";
}

std::string GetSystemStaticStrings(const std::string& key) {
    return Load()[key].Text();
}

std::string SizeText(std::int64_t bytes) {
    // Clamped before the cast, which would wrap otherwise: 5 GiB would turn into 1 GiB, and -1
    // into almost 4 GiB.
    return CommonUtilities::SizeConvert2Str(static_cast<std::uint32_t>(std::clamp<std::int64_t>(bytes, 0, UINT32_MAX)));
}

void AskPlayer(const ConfirmQuestion& question) {
    engine::LogInfo("The player is asked: {0}: {1}", question.title, question.content);
    LoadingServices::Get().ShowUpdateConfirm(question);
}

engine::Pending<bool> AskToRetry(ESystemTextType text) {
    // Shared with the button's delegate, so it outlives this call. Only "retry" finishes it; after
    // "exit" the waiting coroutine does not go on.
    const auto answer = std::make_shared<engine::PendingState<bool>>();
    AskPlayer({.title = GetSystemStaticStrings(ESystemText_UpdateTitle),
               .content = GetSystemStaticStrings(text),
               .ok = GetSystemStaticStrings(ESystemText_Retry),
               .cancel = GetSystemStaticStrings(ESystemText_Exit),
               .onOk = engine::Delegate<void()>([answer] { answer->Finish(true); }),
               .onCancel = engine::Bind<&QuitGame>()});
    return engine::Pending<bool>(answer);
}

void QuitGame() {
    engine::StartTask(CoroutineManager::Instance(), Quit());
}

}
