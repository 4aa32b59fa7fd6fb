#pragma once

#include <deque>

#include "client/characters/actors/ActorInstance.h"
#include "client/resources/partial/AwaitedPackages.h"

namespace Ombrin {

// A place for one figure of a panel. What stands there goes back to the actors with the place, or when another one
// comes.
class ModelPlace : public engine::Mortal {
public:
    using Figure = engine::Ref<Common::ActorInstance>;
    using Packages = std::vector<std::string>;

    ~ModelPlace() override { Clear(); }

    // The figure is shown as it is once these packages are there.
    void Take(const Figure& figure, const Packages& missing);
    void Clear();
    const Figure& Get() const { return m_figure; }

private:
    void PackagesArrived(bool isSuccess);

    Figure m_figure;
    AwaitedPackages m_packages;
};

// The places of a scene, each at a node of its own. What is asked of a place that isn't there does nothing.
class ModelPlaces {
public:
    using Node = engine::Ref<engine::Transform>;

    void Add(const Node& node);
    int Count() const { return static_cast<int>(m_places.size()); }
    void Take(int index, const ModelPlace::Figure& figure, const ModelPlace::Packages& missing);
    void Clear();
    void Clear(int index);
    Node NodeAt(int index) const { return Has(index) ? m_places[static_cast<std::size_t>(index)].node : Node(); }
    ModelPlace::Figure At(int index) const;

private:
    struct Place {
        Node node;
        ModelPlace model;
    };
    bool Has(int index) const { return index >= 0 && index < Count(); }

    std::deque<Place> m_places;
};

}
