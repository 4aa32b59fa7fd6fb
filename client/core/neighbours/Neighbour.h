#pragma once

#include "engine/base/Service.h"

namespace Ombrin {

// What one subsystem offers to the core and the network, which stand below it. Get() gives the set that was installed
// last. Before that it is one in which every operation does nothing and gives its absent value, or what the subsystem's
// own Default() makes.
//
//     PanelServices::Get().ShowUIPanel("LoginPanel", true);
template <class Services>
class Neighbour {
public:
    virtual ~Neighbour() = default;

    static Services& Get() { return *engine::Service<Slot>::Get().services; }

    template <class T>
    static T& Install(std::unique_ptr<T> services) {
        T& installed = *services;
        engine::Service<Slot>::Get().services = std::move(services);
        return installed;
    }

protected:
    static std::unique_ptr<Services> Default() { return std::make_unique<Services>(); }

private:
    struct Slot {
        std::unique_ptr<Services> services = Services::Default();
    };
};

}
