#pragma once

#include "engine/base/Descriptor.h"
#include "engine/web/Transfer.h"

namespace engine {

// Collects the bytes in a file, checks it and moves it to its place.
class FileTransfer : public Transfer {
public:
    FileTransfer(FileDownload download, Web::Callback done);

    bool HasTurns() const override { return true; }
    NextStep Prepare() override;
    bool Take(std::string_view bytes) override;
    NextStep Finish(const Answer& answer) override;
    void Check() override;

protected:
    bool OnBegin(const Answer& answer) override;
    void OnComplete() override;

private:
    bool StartOver();
    bool FailFile(std::string_view what);

    FileDownload m_download;
    Descriptor m_file;
    std::int64_t m_collected = 0;
    // The answer holds the bytes that follow those which are there, not a page about an error.
    bool m_isWanted = false;
};

}
