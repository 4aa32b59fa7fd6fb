/*
 * Turns motion-capture files into clips, on a worker when a reader was made ahead of time, else on
 * the spot. Each reader enters itself in a shared list; Take looks there for a finished one with
 * the same id, and reads the file itself when there is none.
 */
#include "client/characters/caches/RecordingReader.h"

#include "client/characters/mocap/DongbuClip.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/frame/Workers.h"

namespace Ombrin::Common::Resource {

using engine::Ref;

namespace {

std::vector<Ref<RecordingReader>>& Readers() {
    return engine::Service<std::vector<Ref<RecordingReader>>>::Get();
}

// The name comes from other players, and becomes part of a path. Nothing for a file that isn't there.
std::string PathOf(const std::string& fileId) {
    // Separators and ".." could lead out of the folder, and a zero character would end the path
    // early where a C string is expected. "a/b" therefore gives an empty path, and Read makes no
    // clip of that.
    const bool isPlain = !fileId.empty() && fileId.find_first_of("/\\") == std::string::npos &&
                         fileId.find("..") == std::string::npos && fileId.find('\0') == std::string::npos;
    const std::string path = isPlain ? ResourceConst::GetDongbuAnimPath(fileId) : "";
    return isPlain && engine::FileExists(path) ? path : "";
}

std::unique_ptr<engine::AnimationClip> Read(const std::string& fileId, const std::string& path) {
    const std::optional<std::string> bytes = path.empty() ? std::nullopt : engine::ReadFile(path);
    return bytes ? ReadDongbuClip(fileId, *bytes) : nullptr;
}

}

RecordingReader::RecordingReader(std::string fileId) : m_fileId(std::move(fileId)) {
    // References to destroyed readers are empty; they are swept out whenever a new reader is made.
    std::erase_if(Readers(), [](const Ref<RecordingReader>& one) { return !one; });
    Readers().emplace_back(this);
    const std::string path = PathOf(m_fileId);
    m_isDone = path.empty();
    if (m_isDone)
        return;
    const auto clip = std::make_shared<std::unique_ptr<engine::AnimationClip>>();
    // The worker gets copies and a shared slot for the clip, never the reader itself, which may be
    // gone before the reading ends.
    engine::Workers::Run([name = m_fileId, path, clip] { *clip = Read(name, path); },
                         [self = Ref<RecordingReader>(this), clip] {
                             if (!self)
                                 return;
                             self->m_clip = std::move(*clip);
                             self->m_isDone = true;
                         });
}

std::unique_ptr<engine::AnimationClip> RecordingReader::Take(const std::string& fileId) {
    // A reader that is still busy is not waited for: the file is read again here. A finished one
    // hands its clip over and keeps none.
    const auto reader = std::ranges::find_if(
        Readers(), [&](const Ref<RecordingReader>& one) { return one && one->m_isDone && one->m_fileId == fileId; });
    return reader != Readers().end() ? std::move((*reader)->m_clip) : Read(fileId, PathOf(fileId));
}

}
