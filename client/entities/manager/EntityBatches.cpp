#include "client/entities/manager/EntityBatches.h"

#include "client/entities/manager/EntityManager.h"
#include "engine/render/Drawing.h"

namespace Ombrin {

std::map<std::int32_t, EntityCrowd> EntityCrowd::All() {
    std::map<std::int32_t, EntityCrowd> crowds;
    EntityManager::GetInstance().ForEach([&](const BaseEntity& entity) {
        const engine::Ref<Common::ActorInstance> body = entity.entityDisplay().ActorInstance();
        if (!entity.useBatch() || !body || !body->actorObj())
            return;
        EntityCrowd& crowd = crowds[entity.GetSheetID()];
        if (crowd.places.size() >= engine::Drawing::MostInstances)
            return;
        crowd.places.push_back(body->actorObj()->GetTransform().LocalToWorld());
        crowd.begins.push_back(static_cast<float>(body->curFrame));
        crowd.ends.push_back(static_cast<float>(body->nextFrame));
        crowd.passed.push_back(body->framePassed);
    });
    return crowds;
}

void EntityCrowd::Draw(const Rendering::Optimize::GPUAnimationData& figure) const {
    engine::PropertyBlock values;
    values.Set("_AnimFrameBegin", begins);
    values.Set("_AnimFrameEnd", ends);
    values.Set("_AnimTime", passed);
    engine::Drawing::DrawInstances(figure.m_BakedMesh, 0, figure.m_BakeMat, places, values);
}

void EntityManager::RenderBatchEntity() {
    for (const auto& [sheetId, crowd] : EntityCrowd::All()) {
        if (const auto figure = BakedFigures::Get().Find(sheetId))
            crowd.Draw(*figure);
    }
}

}
