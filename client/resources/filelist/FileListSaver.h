#pragma once

#include <atomic>

#include "client/resources/filelist/FileList.h"

namespace Ombrin {

// Saves the local file list again and again while packages arrive. A long list takes longer than a frame has, so it is
// written on another thread where nobody needs the outcome.
class FileListSaver {
public:
    // One at a time: an older list must not land after a newer one.
    bool IsSaving() const { return m_state->isSaving; }
    void SaveMeanwhile(const FileList& list);
    // Until the list is on the disk; false when it could not be written.
    bool Wait() const;
    // Now, with the same result.
    bool Save(const FileList& list);

private:
    struct State {
        std::atomic<bool> isSaving = false, isSaved = true;
    };

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

}
