#pragma once

#include <atomic>

#include "engine/files/File.h"
#include "engine/life/Delegate.h"
#include "engine/web/Web.h"

namespace Ombrin {

// A file for a web server, with some texts beside it, as a browser's form sends them.
struct UploadForm {
    std::string url;
    std::string fileKey, filePath;
    // By pairs, as many as there are of both. Those without a key are left out.
    std::vector<std::string> keys, values;
};

// Sends one file at a time, however large, and never holds more of it than a block.
//
// The result is what the server says; nothing when it answers with an error; and when the file did not get there
// {"code": -1, "info": "..."} with the reason.
class FileUploader : public engine::Mortal {
public:
    using UploadCallback = engine::Delegate<void(const std::string& result)>;

    // Ends the one before it, whose callback is not called.
    void UploadAsync(const UploadForm& form, UploadCallback done);
    // Blocks until it is done, or nothing has moved for ten seconds.
    std::string Upload(const UploadForm& form) const;
    void Stop();
    // 0.8 once the file is sent, 0.9 with all around it, 1 with the answer.
    float curProgress() const { return m_body ? m_body->progress.load() : 0; }

    static std::string Exception2Json(std::string_view reason);

private:
    // What goes over the wire, bit by bit.
    struct Body {
        std::string boundary, head, tail;
        std::optional<engine::FileReader> file;
        std::int64_t position = 0;
        std::atomic<float> progress = 0;

        explicit Body(const UploadForm& form);
        std::size_t Read(char* buffer, std::size_t size);
    };

    static engine::WebRequest Request(const UploadForm& form, const std::shared_ptr<Body>& body);
    static std::string ResultOf(const engine::WebResult& result, Body& body);

    std::shared_ptr<Body> m_body;
    engine::WebCall m_call;
};

// The texts of a form by pairs, without those that have no key.
std::vector<engine::FormPart> FormTexts(const std::vector<std::string>& keys, const std::vector<std::string>& values);

}
