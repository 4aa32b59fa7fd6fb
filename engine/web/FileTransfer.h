#pragma once

#include "engine/base/Descriptor.h"
#include "engine/digest/Digest.h"
#include "engine/web/Transfer.h"

namespace engine {

// Collects the bytes in a file, checks them on the way and moves the file to its place.
class FileTransfer : public Transfer {
public:
    FileTransfer(FileDownload download, Web::Callback done);

    bool Prepare() override;
    bool Take(std::string_view bytes) override;
    bool Finish(const Answer& answer) override;

protected:
    bool OnBegin(const Answer& answer) override;
    void OnComplete() override;

private:
    // Counts what an earlier download has left.
    bool TakeUp();
    bool StartOver();
    bool Land();
    bool FailFile(std::string_view what);

    FileDownload m_download;
    Descriptor m_file;
    std::int64_t m_collected = 0;
    // The answer holds the bytes that follow those which are there, not a page about an error.
    bool m_isWanted = false;
    Md5 m_md5;
    Crc32 m_crc32;
};

}
