/*
 * Builds the figures that panels show from their sheet records: it looks up the record, copies the
 * ids a panel needs, creates the body and notes which packages are missing. Mounts, wings, fabao
 * and pets share one template, and an overload of Describe for each record type picks out what
 * differs. Creatures go their own way, because their looks come from a separate art sheet. An
 * empty result means there is no record of the looks; a creature's figure can be returned without
 * a body.
 */
#include "client/ui/game/figures/PanelFigure.h"

#include "client/config/RecordViews.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CreatureBody.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using Common::CharacterInstance;
using Common::FindSheet;
using namespace Common::Config;
using engine::Ref;

namespace {

std::optional<PanelFigure::Bound> BoundOf(const CfgControlInfo& control) {
    return PanelFigure::Bound{center_pos(control), control.radius(), control.height()};
}

// What each kind of record says.
const CfgMountClientInfo* Describe(const CfgMountSheet& sheet, PanelFigure& figure) {
    // Reading an absent message gives the protobuf default, so the ids simply come out as 0. Only
    // the null returned at the end says that there is no client part.
    const CfgMountClientInfo& client = sheet.client_info();
    figure.effects = client.attach_ui_fx_id();
    figure.animations = client.ui_simplefsm_id();
    return sheet.has_client_info() ? &client : nullptr;
}
const CfgWingClientInfo* Describe(const CfgWingSheet& sheet, PanelFigure&) {
    // Wings set neither effects nor animations, so both ids keep their 0.
    return sheet.has_client_info() ? &sheet.client_info() : nullptr;
}
const CfgFabaoClientInfo* Describe(const CfgFabaoSheet& sheet, PanelFigure& figure) {
    figure.effects = sheet.client_info().ui_afx_id();
    return sheet.has_client_info() ? &sheet.client_info() : nullptr;
}
const CfgPetClientInfo* Describe(const CfgPetSheet& sheet, PanelFigure& figure) {
    figure.animations = sheet.pet_client().ui_simplefsm_id();
    return sheet.has_pet_client() ? &sheet.pet_client() : nullptr;
}

}

void PanelFigure::SetBound(const Bound& around) const {
    // The body is used without a check, so the figure must have one before this is called.
    constexpr float SkinWidth = 0;
    body->SetControllerBound(around.centre, around.radius, around.height, SkinWidth);
}

CompanionModels::Wish PanelWish(int layer, Common::EFxType fxType, const std::string& initialAnimation) {
    return {.priority = Common::EActorPriorityType::EActorPriority_Story,
            .ifMissing = CompanionModels::MissingModel::ShownFake,
            .isUI = true,
            .initialAnim = initialAnimation,
            .fxType = fxType,
            .layer = layer};
}

template <class Sheet>
std::optional<PanelFigure> CompanionFigure(std::int32_t id, const CompanionModels::Wish& wish) {
    // An unknown id and a record without a client part end in the same empty result, before any
    // model is created.
    const Sheet* const sheet = FindSheet<Sheet>(id);
    PanelFigure figure;
    const auto* const client = sheet ? Describe(*sheet, figure) : nullptr;
    if (!client)
        return {};
    figure.avatar = client->avatar_id();
    figure.sceneCamera = client->ui_scene_id();
    // This is decided when compiling: a record type without control_info drops the branch
    // altogether. Where the type has it, the bound still stays empty unless the record fills it
    // in.
    if constexpr (requires { client->control_info(); }) {
        if (client->has_control_info())
            figure.bound = BoundOf(client->control_info());
    }
    auto model = CompanionModels::Create(sheet, wish);
    figure.body = model.body;
    figure.missing = std::move(model.missing);
    return figure;
}

// The template's body is in this source file, so a record type used elsewhere needs a line here,
// or linking fails. A new type needs its own Describe as well.
template std::optional<PanelFigure> CompanionFigure<CfgMountSheet>(std::int32_t, const CompanionModels::Wish&);
template std::optional<PanelFigure> CompanionFigure<CfgWingSheet>(std::int32_t, const CompanionModels::Wish&);
template std::optional<PanelFigure> CompanionFigure<CfgFabaoSheet>(std::int32_t, const CompanionModels::Wish&);
template std::optional<PanelFigure> CompanionFigure<CfgPetSheet>(std::int32_t, const CompanionModels::Wish&);

std::optional<PanelFigure> CreatureFigure(std::int32_t id, const std::string& initialAnimation) {
    const auto* const sheet = FindSheet<CfgCreatureSheet>(id);
    const CfgCreatureArtSheet* const art = CreatureBody::ArtOf(sheet);
    if (!art)
        return {};
    PanelFigure figure;
    figure.avatar = art->avatar_id();
    figure.effects = art->attach_fx_id();
    // One check does two jobs: it collects the missing packages for the caller and decides whether
    // the body starts as a fake. It gets the same initial animation as the body below, so both
    // speak of the same model.
    const bool isThere =
        CompanionModels::CheckActorElementDataRes(*CreatureBody::ModelOf(*art, initialAnimation), figure.missing);
    figure.body = CreatureBody::Create(sheet, {.isFake = !isThere,
                                               .priority = Common::EActorPriorityType::EActorPriority_Story,
                                               .initialAnimation = initialAnimation});
    // Without a body the figure is still returned, with its ids and the missing packages.
    if (figure.body)
        figure.body->SetScale(art->scale());
    return figure;
}

Common::Fashions Wearing(std::initializer_list<std::int32_t> fashions) {
    Common::Fashions worn;
    // Ids are added in the order given and none is filtered out, so a 0 becomes an entry too. An
    // empty list gives empty fashions.
    for (const std::int32_t fashion : fashions)
        worn.Add()->set_id(fashion);
    return worn;
}

void HangWings(const Ref<Common::ActorInstance>& figure, const Ref<CharacterInstance>& wings, std::int32_t wingId) {
    const auto* const sheet = FindSheet<CfgWingSheet>(wingId);
    // If the figure, the wings or the record is lacking, nothing is attached and the caller isn't
    // told.
    if (!figure || !wings || !sheet)
        return;
    const CfgWingClientInfo& client = sheet->client_info();
    // The bone, the anchors and the offset come from the wing's record; the offset is text there
    // and is parsed into a vector.
    figure->AttachActorInstance(wings, client.wing_stickbone(),
                                {client.wing_anchors(), Utils::Str2Vec3(client.stick_offset())});
}

}
