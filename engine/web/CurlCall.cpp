/*
 * Carries out one web request on a libcurl easy handle and passes what arrives to a shared
 * Transfer. The constructor turns the request into options; libcurl then calls OnWrite, OnRead and
 * OnProgress while the transfer runs. Begin gets the status and headers before the first bytes are
 * taken, or in Finish when no body came. Between those calls, IsOver checks for cancelling and
 * timeouts, NextLook tells when to check again, and TryAgain resumes a call that was paused
 * because its bytes could not be taken yet.
 */
#include "engine/web/CurlCall.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr long ConnectTimeoutSeconds = 30;
// How long a call rests after its bytes were refused.
constexpr auto PauseBetweenTries = std::chrono::milliseconds(3);

SteadyClock::duration Seconds(double seconds) {
    return std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(seconds));
}

}

CurlCall::CurlCall(std::shared_ptr<Transfer> transfer) : m_transfer(std::move(transfer)), m_handle(curl_easy_init()) {
    const WebRequest& request = m_transfer->request;
    // The handle keeps this pointer, also for the callbacks below, so the object must stay at its
    // address as long as the handle is used.
    curl_easy_setopt(m_handle, CURLOPT_PRIVATE, this);
    // Keeps libcurl from using signals for its timeouts, which would disturb a program with
    // several threads.
    curl_easy_setopt(m_handle, CURLOPT_NOSIGNAL, 1L);
    // Giving up must not wait for a name server.
    curl_easy_setopt(m_handle, CURLOPT_QUICK_EXIT, 1L);
    // libcurl writes its message here, and Finish prefers it to the general text for the code.
    curl_easy_setopt(m_handle, CURLOPT_ERRORBUFFER, m_error.data());
    curl_easy_setopt(m_handle, CURLOPT_CONNECTTIMEOUT, ConnectTimeoutSeconds);
    SetAddress();
    SetBody();
    // From 5 to 9 gives "5-9"; from 100 with a negative end gives "100-", all the rest. From 0
    // with a negative end asks for no range at all. libcurl copies the string, so it may be a
    // local one.
    if (request.from > 0 || request.to >= 0) {
        const std::string range = Format("{0}-{1}", request.from, request.to >= 0 ? std::to_string(request.to) : "");
        curl_easy_setopt(m_handle, CURLOPT_RANGE, range.c_str());
    }
    curl_easy_setopt(m_handle, CURLOPT_WRITEFUNCTION, &OnWrite);
    curl_easy_setopt(m_handle, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(m_handle, CURLOPT_XFERINFOFUNCTION, &OnProgress);
    curl_easy_setopt(m_handle, CURLOPT_XFERINFODATA, this);
    // Progress calls are off by default; without this OnProgress would not run.
    curl_easy_setopt(m_handle, CURLOPT_NOPROGRESS, 0L);
}

// The handle goes first, as it still refers to the form and the headers.
CurlCall::~CurlCall() {
    curl_easy_cleanup(m_handle);
    curl_mime_free(m_form);
    curl_slist_free_all(m_headers);
}

void CurlCall::SetAddress() {
    const std::string& address = m_transfer->request.address;
    // Lists and scripts hold addresses with blanks and Chinese letters in them.
    std::string encoded;
    // Blanks, control characters and bytes from 0x7F up are written as a percent sign and two
    // hexadecimal digits: "a b" becomes "a%20b". A percent sign stays as it is, so an address that
    // is already encoded is not encoded twice.
    for (const char letter : address) {
        const auto byte = static_cast<unsigned char>(letter);
        encoded += byte > 0x20 && byte < 0x7F ? std::string(1, letter) : Format("%{0:X02}", byte);
    }
    curl_easy_setopt(m_handle, CURLOPT_URL, encoded.c_str());
    curl_easy_setopt(m_handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // A request that starts with https may not be redirected to plain http; one that starts with
    // http may go to either.
    const bool isSecure = EqualsIgnoringCase(std::string_view(address).substr(0, 6), "https:");
    curl_easy_setopt(m_handle, CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
    curl_easy_setopt(m_handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(m_handle, CURLOPT_MAXREDIRS, 10L);
}

// A form wins over a source, and a source over a body. The method is set last and replaces just
// the word that is sent, not the way the body is passed.
void CurlCall::SetBody() {
    const WebRequest& request = m_transfer->request;
    const auto addHeader = [this](const std::string& line) { m_headers = curl_slist_append(m_headers, line.c_str()); };
    // Without this the library asks first whether a large body is welcome, and waits a second for old servers.
    addHeader("Expect:");
    if (!request.form.empty()) {
        m_form = curl_mime_init(m_handle);
        for (const FormPart& part : request.form) {
            curl_mimepart* field = curl_mime_addpart(m_form);
            curl_mime_name(field, part.name.c_str());
            // The size is given, so a value may hold zero bytes; libcurl copies it.
            curl_mime_data(field, part.value.data(), part.value.size());
            if (!part.fileName.empty())
                curl_mime_filename(field, part.fileName.c_str());
            if (!part.contentType.empty())
                curl_mime_type(field, part.contentType.c_str());
        }
        curl_easy_setopt(m_handle, CURLOPT_MIMEPOST, m_form);
    } else if (request.source) {
        curl_easy_setopt(m_handle, CURLOPT_POST, 1L);
        curl_easy_setopt(m_handle, CURLOPT_READFUNCTION, &OnRead);
        curl_easy_setopt(m_handle, CURLOPT_READDATA, this);
        // The length of what a source yields is not known beforehand, so it is sent in pieces that
        // each tell their size.
        addHeader("Transfer-Encoding: chunked");
    } else if (!request.body.empty() || EqualsIgnoringCase(request.method, "POST")) {
        // A POST without a body comes here too and sends a length of 0. libcurl does not copy
        // these bytes: they must stay unchanged in the request, which the shared transfer keeps
        // alive.
        curl_easy_setopt(m_handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(m_handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    // A form gets its type from libcurl, because that names the boundary between the parts.
    // Otherwise a header without a value takes out the type that libcurl would add by itself.
    if (request.form.empty())
        addHeader("Content-Type:" + (request.contentType.empty() ? "" : " " + request.contentType));
    if (!request.method.empty())
        curl_easy_setopt(m_handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    curl_easy_setopt(m_handle, CURLOPT_HTTPHEADER, m_headers);
}

Answer CurlCall::ReadAnswer() const {
    Answer answer;
    long status = 0;
    // Stays -1 when the server tells no length.
    curl_off_t length = -1;
    curl_easy_getinfo(m_handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(m_handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    answer.status = static_cast<int>(status);
    answer.length = length;
    // "bytes 5-9/100", "bytes 5-9/*" or "bytes */100"
    curl_header* header = nullptr;
    // The -1 asks for the header of the last answer, after any redirects.
    if (curl_easy_header(m_handle, "Content-Range", 0, CURLH_HEADER, -1, &header) == CURLHE_OK) {
        const std::string_view range = header->value;
        // Without a blank, find gives npos and adding 1 wraps to 0, which the test below turns
        // away. In "bytes 5-9/100" start is 6 and slash 9, so the range starts at 5 of 100.
        const std::size_t start = range.find(' ') + 1, slash = range.find('/');
        if (slash != std::string_view::npos && start > 0 && start < slash) {
            answer.rangeStart = ParseInteger(range.substr(start, range.find('-', start) - start)).value_or(-1);
            answer.rangeTotal = ParseInteger(range.substr(slash + 1)).value_or(-1);
        }
    }
    return answer;
}

// Returning fewer bytes than were given makes libcurl end the transfer with an error; that is how
// a refusal by Begin or Take stops it.
std::size_t CurlCall::Write(std::string_view bytes) {
    // Nothing is consumed on a pause: libcurl keeps the bytes and hands them over again once the
    // call goes on.
    if (m_transfer->mayTake && !m_transfer->mayTake(bytes.size())) {
        m_waitsUntil = SteadyClock::now() + PauseBetweenTries;
        return CURL_WRITEFUNC_PAUSE;
    }
    m_lastByte = SteadyClock::now();
    if (!m_hasBegun && !m_transfer->Begin(ReadAnswer()))
        return 0;
    m_hasBegun = true;
    return m_transfer->Take(bytes) ? bytes.size() : 0;
}

std::size_t CurlCall::OnWrite(char* bytes, std::size_t size, std::size_t count, void* call) {
    auto* self = static_cast<CurlCall*>(call);
    try {
        return self->Write({bytes, size * count});
    } catch (...) {
        self->m_transfer->Fail(WebFailure::Cancelled, CurrentErrorText());
        return 0;
    }
}

std::size_t CurlCall::OnRead(char* buffer, std::size_t size, std::size_t count, void* call) {
    auto* self = static_cast<CurlCall*>(call);
    try {
        return self->m_transfer->request.source(buffer, size * count);
    } catch (...) {
        self->m_transfer->Fail(WebFailure::Cancelled, CurrentErrorText());
        return CURL_READFUNC_ABORT;
    }
}

// libcurl also calls this when nothing moves. Only a changed count of sent bytes renews the time
// of the last byte, so a long upload does not look stalled.
int CurlCall::OnProgress(void* call, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent) {
    auto* self = static_cast<CurlCall*>(call);
    if (self->m_transfer->sent.exchange(sent) != sent)
        self->m_lastByte = SteadyClock::now();
    return 0;
}

NextStep CurlCall::Finish(CURLcode code) {
    if (code != CURLE_OK)
        m_transfer->Fail(code == CURLE_OPERATION_TIMEDOUT ? WebFailure::TimedOut : WebFailure::Network,
                         m_error[0] ? m_error.data() : curl_easy_strerror(code));
    const Answer answer = ReadAnswer();
    // An answer without a body never reached Write, so Begin is made up for here. After a failure
    // it is left out, and so is the transfer's own Finish.
    if (m_transfer->Failure() != WebFailure::None || (!m_hasBegun && !m_transfer->Begin(answer)))
        return NextStep::End;
    return m_transfer->Finish(answer);
}

// True means that the call must end, and the reason has been recorded. Cancelling comes before the
// timeouts. The stall limit does not count while the call is paused, since then the receiver is
// what holds it up.
bool CurlCall::IsOver(SteadyClock::time_point now) {
    const WebRequest& request = m_transfer->request;
    if (m_transfer->IsCancelled())
        m_transfer->Fail(WebFailure::Cancelled, "cancelled");
    else if (request.timeout > 0 && now >= m_start + Seconds(request.timeout))
        m_transfer->Fail(WebFailure::TimedOut, "timed out");
    else if (request.stallTimeout > 0 && !m_waitsUntil && now >= m_lastByte + Seconds(request.stallTimeout))
        m_transfer->Fail(WebFailure::TimedOut, "nothing came for too long");
    else
        return false;
    return true;
}

// The earliest of the end of a pause and the limits that are set; without any of them, the far end
// of the clock.
SteadyClock::time_point CurlCall::NextLook() const {
    const WebRequest& request = m_transfer->request;
    auto next = m_waitsUntil.value_or(SteadyClock::time_point::max());
    if (request.timeout > 0)
        next = std::min(next, m_start + Seconds(request.timeout));
    if (request.stallTimeout > 0)
        next = std::min(next, m_lastByte + Seconds(request.stallTimeout));
    return next;
}

void CurlCall::TryAgain(SteadyClock::time_point now) {
    if (!m_waitsUntil || now < *m_waitsUntil)
        return;
    // Must come before resuming: libcurl may call Write from within curl_easy_pause, and that may
    // set a new pause, which a later reset would lose.
    m_waitsUntil.reset();
    // The time spent paused is not held against the server as a stall.
    m_lastByte = now;
    curl_easy_pause(m_handle, CURLPAUSE_CONT);
}

}
