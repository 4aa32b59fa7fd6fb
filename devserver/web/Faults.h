#pragma once

#include <mutex>

#include "devserver/web/EndPoints.h"

// What a web server is told to do wrong. Whoever asks for its end point orders it:
//
//     /fault?path=/resources/&times=3&...    lets the next answers below a path go wrong:
//         status=503  bytesPerSecond=1000  cutAfter=100  stallAfter=100  ignoresRange=1  damaged=1  delay=3
//         body={"return_code":5}           another answer; what was asked for does not happen
//         times=0                          ends all faults
class Faults {
public:
    // A file or a folder, and what is wrong with its next answers.
    struct Fault {
        std::string path;
        int times = INT_MAX;
        HttpAnswer answer;
        bool isDamaged = false;
        // Seconds.
        int delay = 0;
    };

    void Add(Fault fault);
    void Mend();

    // The same end point, which goes wrong when it is to. It refers to this object, as that for orders does.
    EndPoint Over(EndPoint good);
    EndPoint Orders();

private:
    std::optional<Fault> Take(const std::string& path);
    HttpAnswer TakeOrder(const HttpRequest& request);

    std::mutex m_lock;
    std::vector<Fault> m_faults;
};
