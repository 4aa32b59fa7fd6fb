#pragma once

#include "client/resources/filelist/FileList.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"

namespace Ombrin {

// Brings the player's package folder in line with the packages that came with the application.
//
// Packaged packages are used where they are. Only before another application takes this one's place are they copied
// out, so that they survive it.
class InstallController : public engine::Component {
public:
    using InstallComplete = engine::Delegate<void()>;

    // For a new application: drops downloaded copies that it has too, notes its packages in the local list, unpacks the
    // configuration, and stores its versions last. Whatever cuts it off, a full disk too, the next start does it again.
    void StartInstall(InstallComplete onInstallComplete);
    // Copies every package out that has no downloaded copy.
    void CopyStreamingFileToLocal(InstallComplete onCopyResComplete);

private:
    using Flag = std::shared_ptr<bool>;

    engine::Task Install();
    engine::Task DeletePackagedCopies(Flag hasShownProgress);
    // A run that was killed leaves packages of which no list knows the version. They must not pass for the new ones.
    void DeleteUnknownCopies() const;
    engine::Task LoadStreamingFileList();
    engine::Task UpdateAllDiffFiles(bool hasShownProgress);
    engine::Task ActionInstallComplete(bool isMiniClient);
    void EndInstall();
    engine::Task CheckNeedCopyFiles();
    void ActionCopyRes();
    engine::Task ActionCopyResAsync();

    engine::Task DecryptBundle();
    engine::Task CopyAndDecrypt();

    InstallComplete m_onInstallComplete, m_onCopyResComplete;
    FileList m_localFileList;
    // What came with the application; none when that cannot be read.
    std::optional<FileList> m_streamingFiletList;
    // To copy out.
    FileList::Entries m_backupFiles;
};

}
