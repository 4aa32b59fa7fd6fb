/*
 * Answers a request from disk the way a server would, so that a Transfer goes through Begin, Take
 * and Finish as it does on the web. LocalPath decides which file an address names, and
 * AnswerFromFile turns the wanted range into a status and reads the file in pieces.
 */
#include "engine/web/LocalFile.h"

#include "engine/base/Address.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"

namespace engine {

namespace {

constexpr std::size_t PieceSize = 256 * 1024;
constexpr std::string_view FileScheme = "file://";

}

std::optional<std::string> LocalPath(const std::string& address) {
    if (address.starts_with(FileScheme)) {
        // Some callers put a plain path behind the scheme and some an encoded one.
        std::string path = address.substr(FileScheme.size());
        // A path that really contains '%' is taken as it is when such a file exists; only
        // otherwise is it decoded.
        return path.find('%') == std::string::npos || FileExists(path) ? path : DecodeComponent(path);
    }
    if (address.find("://") != std::string::npos)
        return std::nullopt;
    const std::string packaged = Folders::Packaged();
    const bool isWhole = address.starts_with(packaged + "/");
    return SafePath(packaged, isWhole ? std::string_view(address).substr(packaged.size() + 1) : address);
}

NextStep AnswerFromFile(Transfer& transfer, const std::string& path) {
    std::string error;
    const auto file = FileReader::Open(path, &error);
    if (!file) {
        transfer.Fail(WebFailure::File, std::move(error));
        return NextStep::End;
    }
    const WebRequest& request = transfer.request;
    Answer answer = {.status = 200, .length = file->Size()};
    std::int64_t position = 0, end = file->Size();
    if (request.from > 0 || request.to >= 0) {
        position = std::min(request.from, end);
        // `to` is the last byte wanted, `end` the one after it. In a file of 15 bytes, 10 to 19
        // gives position 10 and end 15, so 206 with 5 bytes; from 15 on gives 416 with none.
        end = request.to >= 0 ? std::clamp(request.to + 1, position, end) : end;
        answer = {.status = position < end ? 206 : 416,
                  .length = end - position,
                  .rangeStart = position,
                  .rangeTotal = file->Size()};
    }
    if (!transfer.Begin(answer))
        return NextStep::End;
    while (position < end) {
        const auto piece =
            file->Read(position, static_cast<std::size_t>(std::min<std::int64_t>(end - position, PieceSize)));
        // An empty piece, as when the file has shrunk, would keep the loop going for ever.
        if (!piece || piece->empty()) {
            transfer.Fail(WebFailure::File, "cannot read all of " + path);
            return NextStep::End;
        }
        if (!transfer.Take(*piece))
            return NextStep::End;
        position += static_cast<std::int64_t>(piece->size());
    }
    return transfer.Finish(answer);
}

}
