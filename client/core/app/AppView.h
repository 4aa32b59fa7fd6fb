#pragma once

#include "client/core/framework/Facade.h"

namespace Ombrin {

// Shows how the scripts' start gets on, as plain texts: an aid for development.
class AppView : public Voltis::Core::View {
public:
    void Created() override;
    void OnMessage(const Voltis::Core::Message& message) override;

    // By message name.
    const std::map<std::string, std::string>& Texts() const { return m_texts; }

private:
    std::map<std::string, std::string> m_texts;
};

}
