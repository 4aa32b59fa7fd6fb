#pragma once

// Requests to the web, and to local files by the same calls. A thread of their own carries them, so they go on whatever
// the frame does. Addresses that may be asked:
//     http://... and https://...
//     file://...            any local file
//     DataAndroid/list      a path into the packaged folder, relative or whole
// A redirect never leads away from the web, nor from https to http.
namespace engine {

struct FormPart {
    std::string name, value;
    // For the part that is a file.
    std::string fileName, contentType;
};

struct WebRequest {
    std::string address;
    // Empty is GET, or POST when there is something to send.
    std::string method;

    // What to send, one of three: bytes, a form, or what `source` puts into the buffer until it puts in nothing. It is
    // called on the web thread.
    std::string body;
    std::vector<FormPart> form;
    std::function<std::size_t(char* buffer, std::size_t size)> source;
    std::string contentType;

    // The first and the last byte that are wanted; all by default.
    std::int64_t from = 0, to = -1;
    // Seconds for all of it, and seconds without a byte; 0 is for ever.
    double timeout = 0, stallTimeout = 0;
    // How many bytes a server may answer with. More is damage.
    std::int64_t largest = 64 << 20;
};

enum class WebFailure {
    None,
    Address, // not one that may be asked
    Network, // no connection, or one that was lost
    TimedOut,
    Status,  // the server answered with an error: see `status`
    File,    // a local file cannot be read or written
    Damaged, // a download is not what it should be
    Cancelled,
};

struct WebResult {
    WebFailure failure = WebFailure::None;
    // Empty when all went well.
    std::string error;
    // Of HTTP, also for local files that are there. 0 when no answer came.
    int status = 0;
    std::string body;

    bool IsFine() const { return failure == WebFailure::None; }
};

// Brings a file, and puts it in its place only once it is whole and sound. Like all files that land by the thousand it
// is not flushed: see SyncFolder.
struct FileDownload {
    std::string address, path;
    // Where the bytes are collected: beside the file by default.
    std::string partial;
    // Go on from what an earlier download has collected, and leave what this one collects when it fails.
    bool resumes = false;

    // What the file has to be; -1, empty and none are not checked.
    std::int64_t size = -1;
    std::string md5;
    std::optional<std::uint32_t> crc32;
    // How many bytes it may have when nobody knows its size. More is damage.
    std::int64_t largest = std::int64_t(4) << 30;

    double timeout = 0, stallTimeout = 0;
    // Asked on the web thread before that many bytes are taken. After false it is asked again a little later.
    std::function<bool(std::size_t bytes)> mayTake;
};

// A request on its way. It is cancelled when this goes; nothing that was given with it runs afterwards. So do not let
// it go inside its own `source` or `mayTake`.
class [[nodiscard]] WebCall {
public:
    WebCall() = default;
    WebCall(WebCall&&) noexcept = default;
    WebCall& operator=(WebCall&& other) noexcept;
    ~WebCall();

    // Whether there is a request at all.
    explicit operator bool() const { return m_transfer != nullptr; }
    bool IsDone() const;
    // Empty until it is done.
    const WebResult& Result() const;

    // 0 to 1. Where the server does not tell the length it creeps towards 1.
    float Progress() const;
    // Bytes of the body so far; a resumed download counts what it found.
    std::int64_t Received() const;
    // -1 while unknown.
    std::int64_t Length() const;

    // For any thread, the main thread included.
    const WebResult& Wait() const;
    void Cancel();

private:
    friend class Web;
    explicit WebCall(std::shared_ptr<class Transfer> transfer);

    std::shared_ptr<Transfer> m_transfer;
};

class Web {
public:
    using Callback = std::function<void(const WebResult&)>;

    // From any thread. The callback runs once, in Update, unless the call is dropped before.
    static WebCall Start(WebRequest request, Callback done = {});
    // Forty come at once, and the others wait for their turn: hand over as many as there are. Requests never wait.
    static WebCall Download(FileDownload download, Callback done = {});
    // Blocks the calling thread until it is done.
    static WebResult Fetch(WebRequest request);

    // Runs the callbacks of what is done. The main thread calls it once a frame.
    static void Update();
};

}
