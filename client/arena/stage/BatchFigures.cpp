/*
 * Finds the baked figure for a creature's id: the first request starts a loading task, and later
 * ones look at the same task until its result is there.
 */
#include "client/arena/stage/BatchFigures.h"

#include "client/config/SheetCfgManager.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/resources/typed/SharedLoad.h"
#include "schema/config/creature.pb.h"

namespace Vortak {

using namespace Ombrin;
using namespace Ombrin::Common::Resource;

namespace {

LoadingTaskPtr LoadFigureOf(std::int32_t sheetId) {
    using Common::Config::CfgCreatureSheet;
    const auto* const sheet = Common::FindSheet<CfgCreatureSheet>(sheetId);
    const Common::Config::CfgCreatureArtSheet* const art = CreatureBody::ArtOf(sheet);
    return art ? StartLoading("batch-" + art->prefab_name(), EBundleType::EBundle_CharacterPrefab,
                              EAssetType::EAsset_Actor, {})
               : nullptr;
}

}

engine::Ref<Rendering::Optimize::GPUAnimationData> BatchFigures::Find(std::int32_t sheetId) {
    // The entry is made even when LoadFigureOf gives no task, so a creature without art is not
    // looked up again at every request.
    const auto [found, isNew] = m_loads.try_emplace(sheetId);
    LoadingTaskPtr& load = found->second;
    if (isNew)
        load = LoadFigureOf(sheetId);
    const std::shared_ptr<AssetResource> figure = load && load->isDone() ? load->GetMainResource() : nullptr;
    return figure ? figure->mainObject().As<Rendering::Optimize::GPUAnimationData>() : nullptr;
}

}
