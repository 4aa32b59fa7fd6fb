#pragma once

#include <mutex>

#include "devserver/web/EndPoints.h"

// What the operator's web servers do around start-up and login: they take the client's milestones and events, for the
// platform and the publisher, and check the tokens of logins.
class OperatorServices {
public:
    // The values of one event by their keys.
    using Event = std::map<std::string, std::string>;

    // Those who may log in, by the token of their account.
    explicit OperatorServices(std::set<std::string> tokens) : m_tokens(std::move(tokens)) {}

    // They refer to this object.
    std::vector<EndPoint> EndPoints();

    // What has arrived so far, in that order.
    std::vector<Event> PlatformEvents() const { return Copy(m_platform); }
    std::vector<Event> PublisherEvents() const { return Copy(m_publisher); }

private:
    EndPoint Receiver(const char* path, std::vector<Event>& events);
    HttpAnswer CheckLogin(const HttpRequest& request) const;
    std::vector<Event> Copy(const std::vector<Event>& events) const;

    const std::set<std::string> m_tokens;
    mutable std::mutex m_lock;
    std::vector<Event> m_platform, m_publisher;
};
