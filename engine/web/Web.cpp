/*
 * Puts the public calls on top of Transfer and WebThread. A WebCall hands its transfer to the web
 * thread when made and abandons it when destroyed, so dropping one cancels it. Callbacks wait for
 * Update, which runs them on the thread that calls it.
 */
#include "engine/web/Web.h"

#include "engine/base/Log.h"
#include "engine/web/FileTransfer.h"
#include "engine/web/WebThread.h"

namespace engine {

// Of how many bytes half the way is done when nobody knows how many there are.
constexpr float UnknownLength = 1024 * 1024;

WebCall::WebCall(std::shared_ptr<Transfer> transfer) : m_transfer(std::move(transfer)) {
    WebThread::Get().Start(m_transfer);
}

WebCall::~WebCall() {
    if (m_transfer)
        m_transfer->Abandon();
}

WebCall& WebCall::operator=(WebCall&& other) noexcept {
    // Holds the current transfer until the new one is in place; its destructor then abandons the
    // old one.
    const WebCall old(std::move(*this));
    m_transfer = std::move(other.m_transfer);
    return *this;
}

bool WebCall::IsDone() const {
    return m_transfer && m_transfer->IsDone();
}

const WebResult& WebCall::Result() const {
    static const WebResult none;
    return m_transfer ? m_transfer->Result() : none;
}

float WebCall::Progress() const {
    if (IsDone())
        return 1;
    const auto received = static_cast<float>(Received()), length = static_cast<float>(Length());
    // With the length unknown, 1 MiB gives 0.5 and 3 MiB 0.75. A length of 0 is divided as 1.
    return length >= 0 ? received / std::max(length, 1.0f) : received / (received + UnknownLength);
}

std::int64_t WebCall::Received() const {
    return m_transfer ? m_transfer->received.load() : 0;
}
std::int64_t WebCall::Length() const {
    return m_transfer ? m_transfer->length.load() : -1;
}

const WebResult& WebCall::Wait() const {
    if (m_transfer)
        m_transfer->Wait();
    return Result();
}

void WebCall::Cancel() {
    if (m_transfer)
        m_transfer->Cancel();
}

WebCall Web::Start(WebRequest request, Callback done) {
    return WebCall(std::make_shared<Transfer>(std::move(request), std::move(done)));
}
WebCall Web::Download(FileDownload download, Callback done) {
    return WebCall(std::make_shared<FileTransfer>(std::move(download), std::move(done)));
}
WebResult Web::Fetch(WebRequest request) {
    // The temporary call lives until the result has been copied out of it.
    return Start(std::move(request)).Wait();
}

void Web::Update() {
    // Get would start the thread just to find nothing done.
    if (!WebThread::HasStarted())
        return;
    for (const auto& transfer : WebThread::Get().TakeDone()) {
        // An owner who has gone, perhaps during one of these callbacks, has taken it along.
        if (const Callback done = transfer->TakeCallback())
            Guarded("web", [&] { done(transfer->Result()); });
    }
}

}
