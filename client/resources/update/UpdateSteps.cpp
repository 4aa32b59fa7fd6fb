/*
 * Puts the steps of an update before the player, as a loading text or as a question, and shows
 * download progress. ShowUIInfo logs the step and looks it up in two tables; a question's row
 * names the function that builds its content from the caller's UpdateArguments. Each step stands
 * in exactly one table, except the two common questions, whose texts come whole from the
 * arguments. A new step needs its name in Names at the enum's position as well.
 */
#include "client/resources/update/UpdateSteps.h"

#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/SystemTexts.h"
#include "engine/base/Format.h"

namespace Ombrin {

namespace {

// The number field also carries sizes and result codes, so it is 64 bits wide; a version has to
// fit into 32.
std::string VersionText(std::int64_t version) {
    return AppVersionInt2String(static_cast<std::int32_t>(version));
}

std::string NewVersion(const UpdateArguments& args) {
    std::string text = engine::Format(GetSystemStaticStrings(ESystemText_UpdateDesc), VersionText(args.number));
    // A size of 0, the default, leaves the second line out.
    if (args.appSize > 0)
        text += "\n" + engine::Format(GetSystemStaticStrings(ESystemText_UpdateAppSize), args.appSize);
    return text;
}

std::string InstallVersion(const UpdateArguments& args) {
    return engine::Format(GetSystemStaticStrings(ESystemText_InstallDesc), VersionText(args.number));
}

std::string FailedAddress(const UpdateArguments& args) {
    return engine::Format(GetSystemStaticStrings(ESystemText_UpdateAppFailed), args.text);
}

std::string LargeDownload(const UpdateArguments& args) {
    return engine::Format(GetSystemStaticStrings(ESystemText_ResSizeWarn), SizeText(args.number));
}

// Looks the result code up: -5 gives the network text, while a code without a row, such as -4 from
// a failed package download, gets the general failure text.
std::string FailedResources(const UpdateArguments& args) {
    constexpr std::pair<int, ESystemTextType> Reasons[] = {
        {-1, ESystemText_FileListTimeout},    {-2, ESystemText_FileListDownloadError},
        {-3, ESystemText_FileListLoadError},  {-5, ESystemText_NetworkError},
        {-6, ESystemText_FileList1Timeout},   {-7, ESystemText_FileList1DownloadError},
        {-8, ESystemText_FileList1LoadError},
    };
    for (const auto& [code, text] : Reasons) {
        if (code == args.number)
            return GetSystemStaticStrings(text);
    }
    return GetSystemStaticStrings(ESystemText_UpdateFailed);
}

// Gives a fixed text the signature that the content column expects, so rows without arguments need
// no function of their own.
template <ESystemTextType Text>
std::string Plain(const UpdateArguments&) {
    return GetSystemStaticStrings(Text);
}

// Steps without a row here leave the loading text as it is.
constexpr struct {
    EUpdateType step;
    ESystemTextType text;
} LoadingTexts[] = {
    {EUpdate_Install, ESystemText_Install},
    {EUpdate_App, ESystemText_UpdateApp},
    {EUpdate_CheckResUpdate, ESystemText_CheckResUpdate},
    {EUpdate_CheckResComplete, ESystemText_CheckResComplete},
    {EUpdate_UpdateRes, ESystemText_UpdateRes},
    {EUpdate_End, ESystemText_LocalInit},
    {EUpdate_CheckAppUpdate, ESystemText_CheckAppUpdate},
    {EUpdate_UpdateAllMiniRes, ESystemText_UpdateAllMiniRes},
};

constexpr struct {
    EUpdateType step;
    ESystemTextType title;
    // Called only when the question is shown, with the arguments of that call; which of their
    // fields count depends on the step.
    std::string (*content)(const UpdateArguments&);
    ESystemTextType first;
    // Empty means a question with one button, as for EUpdate_ForceUpdate, where the player is not
    // offered to continue without the update.
    std::optional<ESystemTextType> second;
} Questions[] = {
    {EUpdate_RecommendUpdate, ESystemText_UpdateAppTitle, NewVersion, ESystemText_Update, ESystemText_Continue},
    {EUpdate_ForceUpdate, ESystemText_UpdateAppTitle, NewVersion, ESystemText_Update, {}},
    {EUpdate_AppFailed, ESystemText_UpdateAppTitle, FailedAddress, ESystemText_Retry, ESystemText_Exit},
    {EUpdate_SpaceNotEnough, ESystemText_UpdateTitle, Plain<ESystemText_SpaceNotEnough>, ESystemText_Update,
     ESystemText_Exit},
    {EUpdate_ResSizeWarn, ESystemText_UpdateTitle, LargeDownload, ESystemText_Update, ESystemText_Exit},
    {EUpdate_ResFailed, ESystemText_UpdateTitle, FailedResources, ESystemText_Continue, ESystemText_Exit},
    {EUpdate_MiniSel, ESystemText_MiniUpdateTitle, Plain<ESystemText_MiniUpdateWarn>, ESystemText_MiniUpdate,
     ESystemText_MiniPause},
    {EUpdate_MiniSpaceNotEnough, ESystemText_UpdateTitle, Plain<ESystemText_SpaceNotEnough>, ESystemText_Continue,
     ESystemText_Exit},
    {EUpdate_RecommendInstall, ESystemText_InstallAppTitle, InstallVersion, ESystemText_InstallOK,
     ESystemText_Continue},
    {EUpdate_MiniError, ESystemText_MiniUpdateTitle, Plain<ESystemText_MiniInitErrorWarn>, ESystemText_Exit,
     ESystemText_Cancel},
};

// As the reports name the steps.
constexpr const char* Names[] = {"",
                                 "EUpdate_Install",
                                 "EUpdate_RecommendUpdate",
                                 "EUpdate_ForceUpdate",
                                 "EUpdate_App",
                                 "EUpdate_AppFailed",
                                 "EUpdate_CheckResUpdate",
                                 "EUpdate_CheckResComplete",
                                 "EUpdate_UpdateRes",
                                 "EUpdate_SpaceNotEnough",
                                 "EUpdate_ResSizeWarn",
                                 "EUpdate_ResFailed",
                                 "EUpdate_End",
                                 "EUpdate_MiniSel",
                                 "EUpdate_MiniSpaceNotEnough",
                                 "EUpdate_CommonSingle",
                                 "EUpdate_CommonMulti",
                                 "EUpdate_RecommendInstall",
                                 "EUpdate_CheckAppUpdate",
                                 "EUpdate_MiniError",
                                 "EUpdate_UpdateAllMiniRes"};

void Show(float progress, const std::string& text) {
    LoadingServices::Get().SetLoadingProgress(progress);
    LoadingServices::Get().SetViceLoadingText(text);
}

// A total of 0 gives 0 instead of a division by zero. Both numbers become floats first, since
// dividing integers would turn 3 of 12 into 0 and not 0.25.
float Share(std::int64_t done, std::int64_t total) {
    return total > 0 ? static_cast<float>(done) / static_cast<float>(total) : 0;
}

}

void ShowUIInfo(EUpdateType eUpdateType, const UpdateArguments& args) {
    // Names also bounds the steps: its 21 entries allow 1 to 20, and entry 0 is only a filler.
    // Anything else is dropped without a log.
    if (eUpdateType <= 0 || static_cast<std::size_t>(eUpdateType) >= std::size(Names))
        return;
    StartUpLogUtil::AddLog(engine::Format("UpdateManagerShowUIInfo_{0}", Names[eUpdateType]));
    for (const auto& row : LoadingTexts) {
        if (row.step == eUpdateType)
            LoadingServices::Get().SetLoadingText(GetSystemStaticStrings(row.text));
    }
    for (const auto& row : Questions) {
        if (row.step == eUpdateType)
            AskPlayer({.title = GetSystemStaticStrings(row.title),
                       .content = row.content(args),
                       .ok = GetSystemStaticStrings(row.first),
                       .cancel = row.second ? std::optional(GetSystemStaticStrings(*row.second)) : std::nullopt,
                       .onOk = args.onFirst,
                       .onCancel = args.onSecond});
    }
    // Both common steps are handled alike; whether there is a second button depends on args.second
    // alone, not on the step.
    if (eUpdateType == EUpdate_CommonSingle || eUpdateType == EUpdate_CommonMulti)
        AskPlayer({.title = args.title,
                   .content = args.text,
                   .ok = args.first,
                   .cancel = args.second,
                   .onOk = args.onFirst,
                   .onCancel = args.onSecond});
}

// The progress follows the number of packages and not the bytes: 5 of 20 shows 0.25 even if half
// of the bytes have arrived. The text gives both.
void ShowDownloadInfo(int downloadedCnt, int totalCnt, std::int64_t downloadedSize, std::int64_t totalSize) {
    Show(Share(downloadedCnt, totalCnt),
         engine::Format("({0}/{1})({2}/{3})", downloadedCnt, totalCnt, SizeText(downloadedSize), SizeText(totalSize)));
}

// There is no count of packages to go by, so here the progress follows the bytes.
void ShowDownloadAppInfo(std::int64_t downloadedSize, std::int64_t totalSize) {
    Show(Share(downloadedSize, totalSize), SizeText(downloadedSize) + "/" + SizeText(totalSize));
}

}
