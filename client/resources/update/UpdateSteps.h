#pragma once

#include "engine/life/Delegate.h"

namespace Ombrin {

// What the player sees of the update: a text on the loading screen, or a question.
enum EUpdateType {
    EUpdate_Install = 1,
    EUpdate_RecommendUpdate,
    EUpdate_ForceUpdate,
    EUpdate_App,
    EUpdate_AppFailed,
    EUpdate_CheckResUpdate,
    EUpdate_CheckResComplete,
    EUpdate_UpdateRes,
    EUpdate_SpaceNotEnough,
    EUpdate_ResSizeWarn,
    EUpdate_ResFailed,
    EUpdate_End,
    EUpdate_MiniSel,
    EUpdate_MiniSpaceNotEnough,
    EUpdate_CommonSingle,
    EUpdate_CommonMulti,
    EUpdate_RecommendInstall,
    EUpdate_CheckAppUpdate,
    EUpdate_MiniError,
    EUpdate_UpdateAllMiniRes,
};

// What a question says and does. Each step takes what it needs.
struct UpdateArguments {
    // A version, a size in bytes or a result code, and the size of an application.
    std::int64_t number = 0;
    std::int32_t appSize = 0;
    // An address, or the content of a common question.
    std::string text;
    // The title and the buttons of a common question.
    std::string title, first;
    std::optional<std::string> second;
    engine::Delegate<void()> onFirst, onSecond;
};

void ShowUIInfo(EUpdateType eUpdateType, const UpdateArguments& args = {});

void ShowDownloadInfo(int downloadedCnt, int totalCnt, std::int64_t downloadedSize, std::int64_t totalSize);
void ShowDownloadAppInfo(std::int64_t downloadedSize, std::int64_t totalSize);

}
