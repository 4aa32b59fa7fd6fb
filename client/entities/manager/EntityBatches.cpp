/*
 * Draws creatures that use batches with one instanced call per sheet. RenderBatchEntity has
 * EntityCrowd::All sort them into crowds anew each time, then draws those for which BakedFigures
 * has a figure and skips the rest. The frames and the time passed go along as values per instance,
 * so each creature can be at another point of its animation.
 */
#include "client/entities/manager/EntityBatches.h"

#include "client/entities/manager/EntityManager.h"
#include "engine/render/Drawing.h"

namespace Ombrin {

std::map<std::int32_t, EntityCrowd> EntityCrowd::All() {
    std::map<std::int32_t, EntityCrowd> crowds;
    EntityManager::GetInstance().ForEach([&](const BaseEntity& entity) {
        const engine::Ref<Common::ActorInstance> body = entity.entityDisplay().ActorInstance();
        // Without an actor object there is no matrix to place the figure by.
        if (!entity.useBatch() || !body || !body->actorObj())
            return;
        crowds[entity.GetSheetID()].Add(
            {body->actorObj()->GetTransform().LocalToWorld(), body->curFrame, body->nextFrame, body->framePassed});
    });
    return crowds;
}

void EntityCrowd::Add(const One& one) {
    // The five lists grow together or not at all, so index i means the same creature in each; Draw
    // relies on that when it hands matrices and values over side by side.
    if (places.size() >= engine::Drawing::MostInstances)
        return;
    places.push_back(one.place);
    begins.push_back(static_cast<float>(one.curFrame));
    ends.push_back(static_cast<float>(one.nextFrame));
    passed.push_back(one.framePassed);
    flashes.push_back(one.isFlashing ? 1.0f : 0.0f);
}

void EntityCrowd::Clear() {
    places.clear();
    for (std::vector<float>* const values : {&begins, &ends, &passed, &flashes})
        values->clear();
}

void EntityCrowd::Draw(const Rendering::Optimize::GPUAnimationData& figure) const {
    engine::PropertyBlock values;
    values.Set("_AnimFrameBegin", begins);
    values.Set("_AnimFrameEnd", ends);
    values.Set("_AnimTime", passed);
    values.Set("_Flash", flashes);
    engine::Drawing::DrawInstances(figure.m_BakedMesh, 0, figure.m_BakeMat, places, values);
}

void EntityManager::RenderBatchEntity() {
    for (const auto& [sheetId, crowd] : EntityCrowd::All()) {
        if (const auto figure = BakedFigures::Get().Find(sheetId))
            crowd.Draw(*figure);
    }
}

}
