#pragma once

#include <mutex>

#include "devserver/web/EndPoints.h"

// What the operator's web servers do for those who play: they take orders and tell of payments, know each customer, and
// keep the files that players send, such as portraits.
//
//     /charge_new_bill      an order gets a bill; a price above the limit is refused with the code 3
//     /zk_charge_push?extension=BILL    a bill is paid, and the game hands out the goods, once
//     /zksdk/user/get_user_info
//     /customer_service     a page that greets a customer whose query is signed
//     /speech_to_text?file= what a voice message says
//     /files/NAME           PUT or POST keeps a file, GET gives it back, DELETE forgets it
class PlayerServices {
public:
    static constexpr int HighestPrice = 1000;

    // What a role has paid for.
    using Goods = std::function<void(std::int32_t role, std::int32_t count)>;

    // The key of the customer service is the one that the channel record gives the client.
    explicit PlayerServices(Goods handOut = [](auto...) {}, std::string customerKey = {})
        : m_handOut(std::move(handOut)), m_customerKey(std::move(customerKey)) {}

    // They refer to this object.
    std::vector<EndPoint> EndPoints();

    int Payments() const;

private:
    HttpAnswer Greet(const HttpRequest& request) const;
    HttpAnswer TakeOrder(const HttpRequest& request);
    HttpAnswer TakePayment(const HttpRequest& request);
    HttpAnswer Understand(const HttpRequest& request);
    HttpAnswer ServeFile(const HttpRequest& request);

    struct Bill {
        std::int32_t role = 0, count = 0;
    };

    const Goods m_handOut;
    const std::string m_customerKey;
    mutable std::mutex m_lock;
    int m_bills = 0, m_payments = 0;
    std::map<std::string, Bill> m_unpaid;
    std::size_t m_understood = 0;
    std::map<std::string, std::string> m_files;
};
