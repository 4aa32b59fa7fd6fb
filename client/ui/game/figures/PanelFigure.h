#pragma once

#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/entities/base/CompanionModels.h"

namespace Ombrin {

// A figure that a panel shows, with what its record says of how panels show it. Ids are 0 where the record has none.
struct PanelFigure {
    struct Bound {
        engine::Vector3 centre;
        float radius, height;
    };
    // Around a person.
    static constexpr Bound Person{{0, 1.2f, 0}, 1.4f, 2.4f};

    engine::Ref<Common::CharacterInstance> body;
    // What is not on the device yet. Until then something else is seen, or nothing.
    std::vector<std::string> missing;
    // A CfgAvatarInfo, a CfgUISceneCameraSheet, a ConfAnimationFxSet and a CfgSimpleAniFsm.
    std::int32_t avatar = 0, sceneCamera = 0, effects = 0, animations = 0;
    // Where fingers find it.
    std::optional<Bound> bound;

    void SetBound(const Bound& around) const;
};

// How a panel wants what belongs to a player, when its packages are missing too.
CompanionModels::Wish PanelWish(int layer, Common::EFxType fxType, const std::string& initialAnimation = {});

// A mount, wings, a magic weapon or a pet, by the type of its record. None without a record of how it looks.
template <class Sheet>
std::optional<PanelFigure> CompanionFigure(std::int32_t id, const CompanionModels::Wish& wish);
std::optional<PanelFigure> CreatureFigure(std::int32_t id, const std::string& initialAnimation = {});

// What somebody wears who isn't there.
Common::Fashions Wearing(std::initializer_list<std::int32_t> fashions);

// Hangs wings on a figure.
void HangWings(const engine::Ref<Common::ActorInstance>& figure, const engine::Ref<Common::CharacterInstance>& wings,
               std::int32_t wingId);

}
