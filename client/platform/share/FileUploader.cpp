/*
 * Sends a file inside a multipart form without loading it whole. Body prepares the text before and
 * after the file, and the web pulls head, file and tail through Read in that order. UploadAsync
 * and Upload both build a Body, pass it to Request and turn the outcome into text with ResultOf; a
 * standard exception on the way becomes the JSON of Exception2Json. The progress in Body tells
 * curProgress how far things are, and ResultOf whether the whole body was handed over.
 */
#include "client/platform/share/FileUploader.h"

#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

constexpr std::size_t BlockSize = 32768;
constexpr double BlockedStall = 10, Stall = 60;
constexpr float FilePart = 0.8f, SentPart = 0.9f;

// A value inside the quotes of a header, as browsers write it.
std::string Quoted(std::string_view text) {
    std::string quoted;
    // A quote or a line break would end the value early; a"b goes out as a%22b.
    for (const char letter : text) {
        if (letter == '"' || letter == '\r' || letter == '\n')
            quoted += engine::EncodeComponent(std::string_view(&letter, 1));
        else
            quoted += letter;
    }
    return quoted;
}

}

std::vector<engine::FormPart> FormTexts(const std::vector<std::string>& keys, const std::vector<std::string>& values) {
    std::vector<engine::FormPart> texts;
    // Keys {a, "", c} with values {1, 2} give just a=1: the second key is empty and the third has
    // no value.
    for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
        if (!keys[i].empty())
            texts.push_back({.name = keys[i], .value = values[i]});
    return texts;
}

FileUploader::Body::Body(const UploadForm& form)
    : boundary(std::string(27, '-') + engine::Format("{0:x}", engine::Clock::LocalTicks())) {
    // The line break in front ends the value of the part before it. The boundary must be the one
    // that Request names in the content type.
    const std::string separator = "\r\n--" + boundary + "\r\n";
    for (const engine::FormPart& text : FormTexts(form.keys, form.values))
        head += separator + "Content-Disposition: form-data; name=\"" + Quoted(text.name) + "\"\r\n\r\n" + text.value;
    head += separator + "Content-Disposition: form-data; name=\"" + Quoted(form.fileKey) + "\"; filename=\"" +
            Quoted(form.filePath) + "\"\r\nContent-Type: multipart/form-data\r\n\r\n";
    tail = "\r\n--" + boundary + "--\r\n";
    std::string error;
    // Opened here so that a missing file fails before a request exists, and Read can use the file
    // without testing for it.
    file = engine::FileReader::Open(form.filePath, &error);
    if (!file)
        throw std::runtime_error(error);
}

std::size_t FileUploader::Body::Read(char* buffer, std::size_t size) {
    const auto take = [&](std::string& text) {
        const std::size_t count = text.copy(buffer, size);
        text.erase(0, count);
        return count;
    };
    if (!head.empty())
        return take(head);
    // An empty file goes straight to the tail, which also keeps the division below from a size of
    // 0.
    if (position < file->Size()) {
        const auto block = file->Read(position, std::min(size, BlockSize));
        // The server must not take a part for the whole.
        if (!block || block->empty())
            throw std::runtime_error("the file cannot be read to its end");
        position += static_cast<std::int64_t>(block->size());
        progress = static_cast<float>(position) / static_cast<float>(file->Size()) * FilePart;
        return block->copy(buffer, size);
    }
    const std::size_t count = take(tail);
    if (tail.empty())
        progress = SentPart;
    return count;
}

engine::WebRequest FileUploader::Request(const UploadForm& form, const std::shared_ptr<Body>& body) {
    if (!engine::IsWebAddress(form.url))
        throw std::runtime_error("no web address");
    // The source shares the body, so the bytes stay there for the web even after Stop has let go
    // of m_body.
    return {.address = form.url,
            .source = [body](char* buffer, std::size_t size) { return body->Read(buffer, size); },
            .contentType = "multipart/form-data; boundary=" + body->boundary};
}

std::string FileUploader::ResultOf(const engine::WebResult& result, Body& body) {
    if (result.IsFine()) {
        body.progress = 1;
        return result.body;
    }
    engine::LogError("Error uploading file {0}", result.error);
    // A connection lost at 0.4 gives the JSON; a refusal by status, or a loss after the tail was
    // handed over, gives empty text.
    const bool hasArrived = result.failure == engine::WebFailure::Status || body.progress >= SentPart;
    return hasArrived ? "" : Exception2Json(result.error);
}

void FileUploader::UploadAsync(const UploadForm& form, UploadCallback done) {
    Stop();
    try {
        m_body = std::make_shared<Body>(form);
        engine::WebRequest request = Request(form, m_body);
        request.stallTimeout = Stall;
        // The callback is copied, not moved, because the catch still calls it if the start throws.
        m_call = engine::Web::Start(std::move(request), [body = m_body, done](const engine::WebResult& result) {
            done(ResultOf(result, *body));
        });
    } catch (const std::exception& error) {
        done(Exception2Json(error.what()));
    }
}

std::string FileUploader::Upload(const UploadForm& form) const {
    try {
        // A body of its own: a running UploadAsync is not disturbed, and curProgress does not show
        // this one.
        const auto body = std::make_shared<Body>(form);
        engine::WebRequest request = Request(form, body);
        request.stallTimeout = BlockedStall;
        return ResultOf(engine::Web::Fetch(std::move(request)), *body);
    } catch (const std::exception& error) {
        return Exception2Json(error.what());
    }
}

void FileUploader::Stop() {
    m_call = {};
    m_body.reset();
}

std::string FileUploader::Exception2Json(std::string_view reason) {
    std::string info(reason.empty() ? "error" : reason);
    std::replace(info.begin(), info.end(), '"', '\'');
    return R"({"code": -1, "info": )" + engine::Json(info).Dump() + "}";
}

}
