/*
 * Answers the web requests around a player's purchases, questions and files, all from memory. An
 * order leaves a bill in m_unpaid, and a payment that names this bill takes it out and hands out
 * the goods. Uploaded files lie in m_files under their whole request path, where the speech
 * service looks for them too. One lock guards the counters, the bills and the files.
 */
#include "devserver/operator/PlayerServices.h"

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/digest/Sha1.h"

using engine::Json;

std::vector<EndPoint> PlayerServices::EndPoints() {
    return {
        {"/charge_new_bill", [this](const HttpRequest& request) { return TakeOrder(request); }},
        {"/zk_charge_push", [this](const HttpRequest& request) { return TakePayment(request); }},
        {"/zksdk/user/get_user_info",
         [](const HttpRequest&) {
             return HttpAnswer{.body = R"({"state": 1, "msg": "success", "data": {"userId": 1001, "channelId": 0,)"
                                       R"( "userLevel": "1", "statisMoney": 0, "lastOrderTime": "",)"
                                       R"( "lastOrderMoney": 0}})"};
         }},
        {"/customer_service", [this](const HttpRequest& request) { return Greet(request); }},
        {"/speech_to_text", [this](const HttpRequest& request) { return Understand(request); }},
        {"/files/", [this](const HttpRequest& request) { return ServeFile(request); }},
    };
}

int PlayerServices::Payments() const {
    const std::lock_guard guard(m_lock);
    return m_payments;
}

HttpAnswer PlayerServices::Greet(const HttpRequest& request) const {
    auto who = ReadQuery(request.query);
    // The order of the parts counts, as the client has to hash the very same text. The name is not
    // among them, so the signature doesn't cover it.
    const std::string expected = engine::Sha1Of(engine::Format("nonce={0}&timestamp={1}&web_token={2}&{3}", who["nonce"],
                                                               who["timestamp"], who["web_token"], m_customerKey));
    // Capital hex digits in the signature are accepted too.
    if (engine::ToLower(who["signature"]) != expected)
        return {.status = 403};
    return {.body = engine::Format("Hello {0}, how can we help you?", who["name"]),
            .headers = {{"Content-Type", "text/plain; charset=utf-8"}}};
}

HttpAnswer PlayerServices::TakeOrder(const HttpRequest& request) {
    const std::optional<Json> order = Json::Parse(ReadQuery(request.query)["json_data"]);
    if (!order)
        return {.status = 400};
    // A price of 1000 still passes, 1001 does not.
    const bool isTooMuch = (*order)["product_price"].Integer() > HighestPrice;
    const std::lock_guard guard(m_lock);
    engine::LogInfo("An order of {0}: {1}", (*order)["product_id"].Text(), isTooMuch ? "refused" : "accepted");
    // A refused order uses up a number as well: if the first is refused, it has bill-1 and the
    // next gets bill-2. As bill-1 is not kept in m_unpaid, paying it fails.
    const std::string bill = engine::Format("bill-{0}", ++m_bills);
    if (!isTooMuch)
        m_unpaid[bill] = {static_cast<std::int32_t>((*order)["role_id"].Integer()),
                          static_cast<std::int32_t>((*order)["product_num"].Integer())};
    return {.body = Json(Json::Members{{"return_code", isTooMuch ? 3 : 0},
                                       {"charge_bill_detail", bill},
                                       {"charge_id", (*order)["charge_id"]}})
                        .Dump()};
}

HttpAnswer PlayerServices::TakePayment(const HttpRequest& request) {
    const std::string bill = ReadQuery(request.query)["extension"];
    std::unique_lock guard(m_lock);
    // Counted before the bill is looked up, so Payments() includes those that fail.
    engine::LogInfo("Payment {0} has arrived, for {1}", ++m_payments, bill);
    // Finding and removing are one step under the lock: if the same bill is paid twice, the second
    // payment finds nothing and gets FAIL.
    const auto paid = m_unpaid.extract(bill);
    // The goods are handed out without the lock. A callback that asked for Payments() would
    // otherwise wait forever for a lock that its own thread holds.
    guard.unlock();
    if (!paid)
        return {.body = "FAIL"};
    m_handOut(paid.mapped().role, paid.mapped().count);
    return {.body = "SUCCESS"};
}

HttpAnswer PlayerServices::Understand(const HttpRequest& request) {
    // Nobody here listens: each message is one of these, and each fourth can't be understood.
    constexpr const char* Texts[] = {"See you at the pavilion.", "Wait for me!", "What a view.", nullptr};
    const std::lock_guard guard(m_lock);
    // A file that isn't there doesn't advance the count of messages.
    if (!m_files.contains("/files/" + ReadQuery(request.query)["file"]))
        return {.status = 404};
    // Messages 1 to 3 get the texts in turn, message 4 gets the code 1 and no text, and message 5
    // begins again with the first.
    const char* const text = Texts[m_understood++ % std::size(Texts)];
    return {.body = Json(Json::Members{{"code", text ? 0 : 1}, {"text", text ? text : ""}}).Dump()};
}

HttpAnswer PlayerServices::ServeFile(const HttpRequest& request) {
    const std::lock_guard guard(m_lock);
    const auto file = m_files.find(request.path);
    if (request.method == "PUT" || request.method == "POST") {
        // Replaces what was kept under this path. The iterator found above is of no use here, as a
        // new file has no entry yet.
        m_files[request.path] = request.body;
        return {};
    }
    if (file == m_files.end())
        return {.status = 404};
    if (request.method == "DELETE") {
        m_files.erase(file);
        return {};
    }
    // Each method other than PUT, POST and DELETE reads the file.
    return {.body = file->second};
}
