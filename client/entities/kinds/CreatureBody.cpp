#include "client/entities/kinds/CreatureBody.h"

#include "client/config/CfgPlayerExtensions.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/base/CompanionModels.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "schema/config/creature.pb.h"

namespace Ombrin::CreatureBody {

using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;

const CfgCreatureArtSheet* ArtOf(const CfgCreatureSheet* sheet) {
    if (!sheet || !sheet->has_client_info())
        return nullptr;
    return Common::FindSheet<CfgCreatureArtSheet>(sheet->client_info().art_id());
}

const CfgCreatureSheet* Present(const CfgCreatureSheet* sheet, std::vector<std::string>& missing) {
    const CfgCreatureArtSheet* const art = ArtOf(sheet);
    if (!art || CompanionModels::CheckActorElementDataRes(*ModelOf(*art), missing))
        return sheet;
    const CfgCreatureSheet* const standIn =
        MiniClientResManager::GetInstance().GetDefNPCRes(sheet->creature_type(), sheet->monster_type());
    return ArtOf(standIn) ? standIn : sheet;
}

std::shared_ptr<Common::SimpleCharacterResInfo> ModelOf(const CfgCreatureArtSheet& art,
                                                        const std::string& initialAnimation) {
    return CompanionModels::Describe(art.prefab_name(), art.animator_name(), art.animation_info(), initialAnimation);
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
    // An empty list makes no call at all, so nothing is reset here on a body that already has
    // colours.
    if (!colours.empty())
        body.SetMaterialColorInfo(std::move(colours));
}

}
