/*
 * Writes the list on a worker or at once, and both ways first wait for a running save to end.
 */
#include "client/resources/filelist/FileListSaver.h"

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Log.h"
#include "engine/frame/Workers.h"

namespace Ombrin {

void FileListSaver::SaveMeanwhile(const FileList& list) {
    Wait();
    m_state->isSaving = true;
    m_state->isSaved = false;
    // The task owns a copy of the list and a share of the state, so it can finish after the saver
    // is gone.
    engine::Workers::Run(
        [list, state = m_state] {
            engine::Guarded("file list", [&] { state->isSaved = SaveFileList(list); });
            state->isSaving = false;
            state->isSaving.notify_all();
        },
        [] {});
}

bool FileListSaver::Wait() const {
    m_state->isSaving.wait(true);
    return m_state->isSaved;
}

bool FileListSaver::Save(const FileList& list) {
    Wait();
    return m_state->isSaved = SaveFileList(list);
}

}
