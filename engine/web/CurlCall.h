#pragma once

#include <chrono>

#include <curl/curl.h>

#include "engine/web/Transfer.h"

namespace engine {

using SteadyClock = std::chrono::steady_clock;

// One request to a server, as the library sees it.
class CurlCall {
public:
    explicit CurlCall(std::shared_ptr<Transfer> transfer);
    ~CurlCall();
    CurlCall(const CurlCall&) = delete;
    CurlCall& operator=(const CurlCall&) = delete;

    CURL* Handle() const { return m_handle; }
    const std::shared_ptr<Transfer>& Request() const { return m_transfer; }

    // Tells the transfer how the library has ended the request.
    NextStep Finish(CURLcode code);
    // Fails the transfer when its time is over or its owner has no use for it any more.
    bool IsOver(SteadyClock::time_point now);
    // When IsOver or TryAgain has to be called next.
    SteadyClock::time_point NextLook() const;
    // Goes on with one that was not allowed to take its bytes.
    void TryAgain(SteadyClock::time_point now);

private:
    void SetAddress();
    void SetBody();
    Answer ReadAnswer() const;
    std::size_t Write(std::string_view bytes);
    static std::size_t OnWrite(char* bytes, std::size_t size, std::size_t count, void* call);
    static std::size_t OnRead(char* buffer, std::size_t size, std::size_t count, void* call);
    static int OnProgress(void* call, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent);

    std::shared_ptr<Transfer> m_transfer;
    CURL* m_handle;
    curl_mime* m_form = nullptr;
    curl_slist* m_headers = nullptr;
    std::array<char, CURL_ERROR_SIZE> m_error = {};
    SteadyClock::time_point m_start = SteadyClock::now(), m_lastByte = m_start;
    std::optional<SteadyClock::time_point> m_waitsUntil;
    bool m_hasBegun = false;
};

}
