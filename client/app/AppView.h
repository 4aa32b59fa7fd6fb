#pragma once

#include "client/core/framework/Facade.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Shows how the scripts' start gets on, as plain texts: an aid for development. The object "GlobalGenerator" in a scene
// calls for it.
class AppView : public Voltis::Core::View {
public:
    void Created() override;
    void OnMessage(const Voltis::Core::Message& message) override;

private:
    // By message name.
    std::map<std::string, std::string> m_texts;
    engine::Ref<engine::Text> m_label;
};

}
