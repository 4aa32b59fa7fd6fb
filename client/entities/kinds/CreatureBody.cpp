#include "client/entities/kinds/CreatureBody.h"

#include "client/config/CfgPlayerExtensions.h"
#include "client/config/SheetCfgManager.h"
#include "schema/config/creature.pb.h"

namespace Ombrin::CreatureBody {

using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;

const CfgCreatureArtSheet* ArtOf(const CfgCreatureSheet* sheet) {
    if (!sheet || !sheet->has_client_info())
        return nullptr;
    return Common::SheetCfgManager::GetInstance().GetSheetConfigByID<CfgCreatureArtSheet>(
        sheet->client_info().art_id());
}

std::shared_ptr<Common::SimpleCharacterResInfo> ModelOf(const CfgCreatureArtSheet& art,
                                                        const std::string& initialAnimation) {
    auto model = std::make_shared<Common::SimpleCharacterResInfo>(art.prefab_name(), art.animator_name());
    std::vector<std::string>& names = model->m_ActorAnimationList;
    const auto add = [&names](const std::string& name) {
        if (!name.empty() && std::find(names.begin(), names.end(), name) == names.end())
            names.push_back(name);
    };
    for (const auto& animation : art.animation_info())
        add(animation.name());
    add(initialAnimation);
    return model;
}

engine::Ref<Common::CharacterInstance> Create(const CfgCreatureSheet* sheet, const Wish& wish) {
    const CfgCreatureArtSheet* const art = ArtOf(sheet);
    if (!art)
        return {};
    const engine::Ref<Common::CharacterInstance> body = Common::ActorManager::GetInstance().GetSimpleCharacterInstance(
        ModelOf(*art, wish.initialAnimation), static_cast<engine::AnimatorCulling>(art->culling_mode()), wish.isFake,
        wish.priority, wish.useBatch);
    if (body)
        Colour(*body, *art);
    return body;
}

void Colour(Common::CharacterInstance& body, const CfgCreatureArtSheet& art) {
    std::vector<Common::CharacterColorInfo> colours;
    for (const auto& colour : art.color_info())
        colours.push_back(Common::CfgPlayerExtensions::GetInfo(colour));
    if (!colours.empty())
        body.SetMaterialColorInfo(std::move(colours));
}

}
