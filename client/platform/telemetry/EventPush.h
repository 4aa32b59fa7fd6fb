#pragma once

namespace Ombrin {

// Single events for the operator's two receivers, the platform and the publisher. Each says who and where the player
// is, and carries pairs of keys and values. Answers are not read, and what fails is logged and forgotten.
class EventPush {
public:
    using Texts = std::vector<std::string>;

    // To the platform, where the channel wants that.
    static void QQPush(const std::string& action_id, const Texts& keys = {}, const Texts& values = {});
    // To an address that ends with the mark before its query.
    static void QQPush(const std::string& action_id, const std::string& url, const Texts& keys, const Texts& values);
    // To the publisher, where the channel has one.
    static void TavoPush(const std::string& action_id, const Texts& keys = {}, const Texts& values = {});
};

}
