#pragma once

#include "client/core/neighbours/PlatformServices.h"

namespace Ombrin {

// Reports. What plays and what notifies does nothing here.
class PlatformForCore : public PlatformServices {
public:
    void AddTavoLog(const std::string& code) override;
    void QQPush(const std::string& action, const std::vector<std::string>& keys,
                const std::vector<std::string>& values) override;
};

}
