/*
 * Keeps figures standing at the nodes of a scene and hands each one back to the actor manager when
 * another replaces it or its place is cleared. A figure that is taken while packages are missing
 * turns real when they arrive. The indexed calls check their range first, so a wrong index does
 * nothing or yields an empty reference.
 */
#include "client/ui/game/figures/ModelPlace.h"

#include "client/characters/actors/ActorManager.h"

namespace Ombrin {

void ModelPlace::Take(const Figure& figure, const std::vector<std::string>& missing) {
    // Taking the same figure again leaves it standing and only hands over the package list anew.
    if (figure != m_figure)
        Clear();
    m_figure = figure;
    m_packages.Await(missing, engine::Bind<&ModelPlace::PackagesArrived>(this));
}

void ModelPlace::Clear() {
    // The wait ends first, so that a late arrival finds no figure of an earlier stay.
    m_packages.Forget();
    // The field is emptied before the manager is called, so a second Clear has nothing to give
    // back.
    if (const Figure figure = std::exchange(m_figure, nullptr))
        Common::ActorManager::GetInstance().RemoveActorInstance(figure);
}

void ModelPlace::PackagesArrived(bool isSuccess) {
    if (isSuccess && m_figure)
        m_figure->BecomeReal();
}

void ModelPlaces::Add(const Node& node) {
    m_places.emplace_back().node = node;
}

void ModelPlaces::Take(int index, const ModelPlace::Figure& figure, const ModelPlace::Packages& missing) {
    const Node node = NodeAt(index);
    // A figure turned away here is not removed from the manager; it stays with the caller.
    if (!figure || !node)
        return;
    figure->GetTransform().SetParent(node.Get());
    m_places[static_cast<std::size_t>(index)].model.Take(figure, missing);
}

void ModelPlaces::Clear() {
    for (Place& place : m_places)
        place.model.Clear();
}

void ModelPlaces::Clear(int index) {
    if (Has(index))
        m_places[static_cast<std::size_t>(index)].model.Clear();
}

ModelPlace::Figure ModelPlaces::At(int index) const {
    return Has(index) ? m_places[static_cast<std::size_t>(index)].model.Get() : ModelPlace::Figure();
}

}
