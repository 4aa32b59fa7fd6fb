/*
 * Collects a download in a partial file, so that the target path changes only after the checks
 * have passed. Prepare opens that file and finds where to go on, OnBegin compares the answer with
 * what is there, and Take appends. Finish then chooses between checking, asking once more from
 * byte 0, and failing. m_collected links these steps: it counts the bytes of the file that are
 * there.
 */
#include "engine/web/FileTransfer.h"

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Replacement.h"

namespace engine {

FileTransfer::FileTransfer(FileDownload download, Web::Callback done)
    : Transfer({.address = download.address, .timeout = download.timeout, .stallTimeout = download.stallTimeout},
               std::move(done)),
      m_download(std::move(download)) {
    mayTake = std::move(m_download.mayTake);
    if (m_download.partial.empty())
        m_download.partial = m_download.path + ".part";
}

bool FileTransfer::FailFile(std::string_view what) {
    return Fail(WebFailure::File,
                Format("cannot {0} {1}: {2}", what, m_download.partial, std::generic_category().message(errno)));
}

NextStep FileTransfer::Prepare() {
    m_file = OpenAlone(m_download.partial, false);
    if (!m_file && errno == EWOULDBLOCK)
        Fail(WebFailure::File, "another download writes " + m_download.partial);
    else if (!m_file)
        FailFile("write");
    if (!m_file)
        return NextStep::End;
    const off_t found = ::lseek(m_file.Number(), 0, SEEK_END);
    // More bytes than the file should have cannot be its beginning: with 120 found and a size of
    // 100 it starts from 0.
    if (!m_download.resumes || (m_download.size >= 0 && found > m_download.size))
        return StartOver() ? NextStep::Ask : NextStep::End;
    m_collected = request.from = received = found;
    // The last run may have ended between the last byte and the move.
    return found > 0 && found == m_download.size ? NextStep::Check : NextStep::Ask;
}

bool FileTransfer::StartOver() {
    m_collected = request.from = received = 0;
    return Empty(m_file.Number()) || FailFile("write");
}

bool FileTransfer::OnBegin(const Answer& answer) {
    m_isWanted = answer.status == 200 || (answer.status == 206 && answer.rangeStart == m_collected);
    if (!m_isWanted)
        return true;
    // Status 200 brings the whole file although a range was asked for, so the bytes already there
    // have to go first.
    if (answer.status == 200 && m_collected > 0 && !StartOver())
        return false;
    if (answer.length < 0)
        return true;
    const std::int64_t most = std::max(m_download.largest, m_download.size);
    // Subtracted, because a sum could overflow with a huge length from the server. With 1000
    // allowed and 400 there, 700 more is too much.
    if (answer.length > most - m_collected)
        return Fail(WebFailure::Damaged, Format("more than {0} bytes", most));
    length = m_collected + answer.length;
    return m_download.size < 0 || length == m_download.size ||
           Fail(WebFailure::Damaged, Format("{0} bytes instead of {1}", length.load(), m_download.size));
}

bool FileTransfer::Take(std::string_view bytes) {
    if (!m_isWanted)
        return true;
    if (!WriteAll(m_file.Number(), bytes))
        return FailFile("write");
    m_collected += static_cast<std::int64_t>(bytes.size());
    received = m_collected;
    // Needed even after OnBegin, since the length may have been unknown there.
    const std::int64_t largest = m_download.size >= 0 ? m_download.size : m_download.largest;
    return m_collected <= largest || Fail(WebFailure::Damaged, Format("more than {0} bytes", largest));
}

NextStep FileTransfer::Finish(const Answer& answer) {
    if (m_isWanted) {
        // A range that breaks off early, say at 900 of 1000, counts as a lost connection and not
        // as damage, so OnComplete leaves the bytes for a download that resumes.
        if (answer.status != 206 || answer.rangeTotal < 0 || m_collected >= answer.rangeTotal)
            return NextStep::Check;
        Fail(WebFailure::Network, "the server sent less than was asked for");
        return NextStep::End;
    }
    const bool isAboutRange = answer.status == 416 || answer.status == 206;
    // After StartOver nothing is collected, so a second answer of this kind fails here and the
    // asking ends.
    if (!isAboutRange || m_collected == 0) {
        Fail(WebFailure::Status, Format("HTTP status {0}", answer.status));
        return NextStep::End;
    }
    // Nothing is left to send when the server's file is as long as ours. Otherwise they are two different files.
    if (answer.status == 416 && answer.rangeTotal == m_collected)
        return NextStep::Check;
    return StartOver() ? NextStep::Ask : NextStep::End;
}

void FileTransfer::Check() {
    const std::string& file = m_download.partial;
    std::string error;
    // Cheap tests go before those that read the whole file, and the move comes last.
    if (IsCancelled())
        Fail(WebFailure::Cancelled, "cancelled");
    else if (m_download.size >= 0 && m_collected != m_download.size)
        Fail(WebFailure::Damaged, Format("{0} bytes instead of {1}", m_collected, m_download.size));
    else if (!m_download.md5.empty() && !EqualsIgnoringCase(m_download.md5, Md5OfFile(file, &error).value_or("")))
        Fail(WebFailure::Damaged, "its MD5 is not the expected one");
    else if (m_download.crc32 && m_download.crc32 != Crc32OfFile(file, &error))
        Fail(WebFailure::Damaged, "its CRC-32 is not the expected one");
    else if (!MoveFile(file, m_download.path, &error))
        Fail(WebFailure::File, std::move(error));
}

void FileTransfer::OnComplete() {
    const bool isUseful = m_download.resumes && Failure() != WebFailure::Damaged;
    // Damaged bytes go even when resuming, or the next run would build on them. Without m_file the
    // partial file may belong to another download, and stays.
    if (m_file && Failure() != WebFailure::None && !isUseful)
        ::unlink(m_download.partial.c_str());
    m_file.Close();
}

}
