/*
 * Puts a figure at a place of its own below the world, has the avatar's camera draw it and gives
 * the texture to the panel's image. The public calls make a body and go through Show or
 * SeatOnMount: it is taken into its ModelPlace, Stand moves it and sets up the camera, and
 * WhenLoaded finishes layer, turn and magic weapon. Front() decides what is placed and turned, so
 * a mount has to be in m_mount before Stand. The turn and the avatar id can outlast a figure, so
 * the next one may be seen like the last.
 */
#include "client/ui/game/avatars/OmbrinUIAvatar.h"

#include "client/characters/models/ShenbingAttachManager.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/game/avatars/AvatarManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using Common::ActorInstance;
using Common::AttachedFxManager;
using Common::ECameraType;
using Common::EFxType;
using Common::ERenderTargetType;
using Common::FindSheet;
using namespace Common::Config;
using engine::NoRotation;
using engine::Object;
using engine::Ref;
using engine::Vector3;

namespace {

// Far enough apart for the cameras.
constexpr float HighestPlace = -2000, BetweenPlaces = 500;

// Shared by all panels: whoever comes first creates it, later calls find it by its name.
engine::Transform& AvatarRoot() {
    Ref<Object> root = Object::Find("AvatarRoot");
    if (!root) {
        root = Object::Create("AvatarRoot");
        root->Persist();
    }
    return root->GetTransform();
}

// Wings may have faded away where they were before.
OmbrinUIAvatar::OnLoadActorComplete SeenWhole(ModelPlace& wings, const OmbrinUIAvatar::OnLoadActorComplete& loaded) {
    // The place is asked for its figure when the call comes, not when it is bound. The caller's
    // delegate is copied, as it may be a temporary.
    return engine::Bind(&wings, [&wings, loaded] {
        wings.Get()->PlayAlphaEffect(1);
        loaded();
    });
}

// The effects of mounts have a sound of their own for panels.
void PlaySoundOf(const PanelFigure& mount) {
    if (const auto* const set = FindSheet<ConfAnimationFxSet>(mount.effects))
        SoundManager::GetInstance().PlaySound(set->show_audio_id());
}

}

void OmbrinUIAvatar::Fields(engine::FieldList& fields) {
    // The words stand in the order of the enumerators, so a change to an enum has to be made here
    // too.
    fields.Add("m_CameraType", &OmbrinUIAvatar::m_CameraType, {"Perspective", "Orthographic"});
    fields.Add("m_RenderAvatarType", &OmbrinUIAvatar::m_RenderAvatarType, {"UseRenderTexture", "UseMultiRenderTex"});
    fields.Add("m_RenderTargetType", &OmbrinUIAvatar::m_RenderTargetType, {"full", "half", "head"});
    fields.Add("m_Layer", &OmbrinUIAvatar::m_Layer);
    fields.Add("m_CanRotate", &OmbrinUIAvatar::m_CanRotate);
}

// Its life.

void OmbrinUIAvatar::Created() {
    // Without this child m_image stays null. Figures can still be shown then, but no image
    // receives their texture.
    const Ref<engine::Transform> picture = GetTransform().Find("RenderTexture");
    if (!picture)
        return;
    m_image = picture->GetObject().GetOrAddComponent<engine::RawImage>();
    m_image->SetEnabled(false);
    // Kept as the base for the offsets of avatar records, which SetAvatarProperty adds anew each
    // time.
    m_imagePlace = picture->LocalPosition();
    if (m_CanRotate)
        EventTriggerListener::Get(picture->GetObject()).onDrag = engine::Bind<&OmbrinUIAvatar::OnDrag>(this);
}

void OmbrinUIAvatar::Enabled() {
    m_avatarIndex = AvatarManager::GetInstance().GetAvatarIndex();
    // A figure is here already if it was shown while the component was disabled. It was placed
    // with number -1 then, at -2000 + 500 = -1500, and has to move to its real place.
    if (Front())
        Stand();
}

void OmbrinUIAvatar::Disabled() {
    // The number becomes -1 at once, so a second call can't free a place that another avatar has
    // been given meanwhile.
    AvatarManager::GetInstance().RemoveAvatarIndex(std::exchange(m_avatarIndex, -1));
    RemoveAll();
}

void OmbrinUIAvatar::RemoveAll() {
    RemoveEntity();
    m_fabao.Clear();
    if (m_image) {
        // The image lets go of the texture before the avatar that made it is cleared.
        m_image->SetTexture(nullptr);
        m_image->SetEnabled(false);
    }
    m_avatar.Clear();
    m_avatarId = 0;
}

// Makes room for the next figure. The magic weapon, the turn and the avatar id stay; callers that
// want a fresh start reset those themselves.
void OmbrinUIAvatar::RemoveEntity() {
    m_wings.Clear();
    m_model.Clear();
    m_mount.Clear();
    // Otherwise ShowAvatarByMountID would take the mount for still being there after something
    // else was shown.
    m_shownMount.reset();
    m_mountFabaoHeight = 0;
}

// What is shown.

int OmbrinUIAvatar::Layer() const {
    return engine::Layers::Number(m_Layer.empty() ? "Avatar" : m_Layer);
}

// The common path for a figure without a mount under it. A null body leaves everything as it is,
// though most callers have removed the old figure by then.
void OmbrinUIAvatar::Show(const PanelFigure& figure, std::int32_t id, const OnLoadActorComplete& loaded) {
    if (!figure.body)
        return;
    figure.body->m_EntityID = id;
    m_model.Take(figure.body, figure.missing);
    // With 0 the id of the figure before stays in force, and Stand uses it again.
    if (figure.avatar != 0)
        m_avatarId = figure.avatar;
    // Needs the figure in m_model already, since Stand works on Front().
    Stand();
    WhenLoaded(figure.body, loaded);
}

// Front() must not be null here. The place comes first, because the camera is set up for where the
// figure stands: number 0 is at y -2000, number 2 at -2000 - 2 * 500 = -3000.
void OmbrinUIAvatar::Stand() {
    Front()->GetTransform().SetPosition({0, HighestPlace - BetweenPlaces * static_cast<float>(m_avatarIndex), 0});
    if (m_avatarId != 0)
        SetAvatarProperty(m_avatarId);
}

// Without a figure the id is not even remembered, so this has to follow the call that shows one.
// An id without a record still gives a picture, with the camera unmoved and no offset.
void OmbrinUIAvatar::SetAvatarProperty(std::int32_t avatarID) {
    if (!Front())
        return;
    m_avatarId = avatarID;
    const auto* const record = FindSheet<CfgAvatarInfo>(avatarID);
    Common::Avatar::View view;
    view.layer = Layer();
    view.camera = m_CameraType;
    view.target = m_RenderTargetType;
    view.index = m_avatarIndex;
    view.parent = &AvatarRoot();
    // Until the settings are there, the sizes in View hold, 600 by 600.
    if (const auto* const size = Common::SettingMgr::GetInstance().avatarSetting()) {
        const bool isOneOfMany = m_RenderAvatarType == EAvatarRenderType::UseMultiRenderTex;
        view.width = isOneOfMany ? size->multi_rendertexture_width() : size->rendertexture_width();
        view.height = isOneOfMany ? size->multi_rendertexture_height() : size->rendertexture_height();
    }
    m_avatar.InitAvatar(Front()->GetObject(), record, view);
    if (!m_image)
        return;
    m_image->SetTexture(m_avatar.GetAvatarTexture());
    m_image->SetEnabled(true);
    // Counted from the place at creation, so repeated calls don't add up: an image at x 10 with an
    // offset of 30 ends at 40 each time.
    m_image->GetTransform().SetLocalPosition(m_imagePlace + Vector3(record ? record->renderoffsetx() : 0, 0, 0));
}

// Finishes what can only be done with the model there. Layer() and Front() are asked at that
// moment, so a change made during loading counts.
void OmbrinUIAvatar::WhenLoaded(const ModelPlace::Figure& figure, const OnLoadActorComplete& loaded) {
    figure->SetAvatar(true);
    const auto react = [this, figure, loaded](bool) {
        // The parts that came with loading need the layer too, or the avatar's camera would not
        // see them.
        figure->GetObject().SetLayerOfTree(Layer());
        // A rider gets no turn of his own: his mount is turned and carries him, and he would be
        // turned twice.
        if (figure == Front())
            figure->GetTransform().SetLocalRotation(m_rotation);
        // The bones may only now be where the weapon has to float.
        PlaceMagicWeapon();
        loaded();
    };
    figure->AddLoadedCallback(engine::Delegate<void(bool)>(Bind(this, react)));
}

void OmbrinUIAvatar::Decorate(const PanelFigure& figure) const {
    if (figure.body && figure.effects != 0)
        AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(figure.effects, figure.body,
                                                                      {EFxType::EFx_UI, Layer()});
}

// Hangs on m_model, so on the rider and not on his mount.
void OmbrinUIAvatar::AddAfxID(std::int32_t afxID) {
    if (afxID != 0 && m_model.Get())
        AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
            afxID, m_model.Get(), {.type = EFxType::EFx_UI, .layer = Layer(), .hasSounds = true});
}

// Players.

PanelFigure OmbrinUIAvatar::Dressed(std::int32_t occ, std::int32_t godWeapon, const Common::Fashions& fashions) const {
    PanelFigure figure;
    // The body is made for the avatar's layer from the start. CreateInstance also receives
    // figure.missing, which Show hands on with the body.
    figure.body =
        Common::PlayerInstanceUtils::CreateInstance(godWeapon, occ, fashions,
                                                    {.priorityType = Common::EActorPriorityType::EActorPriority_Story,
                                                     .layer = Layer(),
                                                     .avatar = true,
                                                     .in_ui = true},
                                                    figure.missing);
    // An occupation without a template leaves the avatar id 0, and Show then keeps the one before.
    if (const auto* const player = Common::PlayerConfigManager::GetInstance().GetCfgPlayerTemplate(occ)) {
        const bool isOneOfMany = m_RenderAvatarType == EAvatarRenderType::UseMultiRenderTex;
        figure.avatar = isOneOfMany ? player->multi_avatar_id() : player->avatar_id();
    }
    return figure;
}

void OmbrinUIAvatar::ShowAvatarByUser(const OnLoadActorComplete& loaded) {
    // The old figure goes even when there is no user, whereas ShowUserWith leaves it standing in
    // that case.
    RemoveEntity();
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    PanelFigure figure;
    figure.body = user->GetCloneEntityInstance({.layer = Layer()});
    figure.avatar = user->avatarID();
    Show(figure, 0, loaded);
    if (figure.body)
        figure.body->PlayAnimation(user->GetCurStand());
}

void OmbrinUIAvatar::ShowUserWith(std::int32_t godWeapon, const Common::Fashions& fashions, std::int32_t avatarId) {
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    RemoveEntity();
    PanelFigure figure = Dressed(user->Occupation(), godWeapon, fashions);
    // Replaces the record that Dressed took from the occupation.
    if (avatarId != 0)
        figure.avatar = avatarId;
    Show(figure, 0);
    if (figure.body)
        figure.body->PlayAnimation(user->GetCurStand());
}

void OmbrinUIAvatar::ShowFashionAvatar(std::int32_t shenbing_id, std::int32_t weapon_id, std::int32_t dress_id,
                                       std::int32_t avatar_id) {
    ShowUserWith(shenbing_id, Wearing({weapon_id, dress_id}), avatar_id);
}

void OmbrinUIAvatar::ShowUserAvatarWithWeaponId(std::int32_t weaponId) {
    // The user keeps the fashions he shows now; only the weapon differs.
    if (const UserEntity* const user = FindUser())
        ShowUserWith(weaponId, user->playerFashionShow().show_data(), 0);
}

void OmbrinUIAvatar::ShowPlayerAvatar(std::int32_t weapon_id, std::int32_t dress_id, std::int32_t shenbingId,
                                      std::int32_t occ) {
    RemoveEntity();
    Show(Dressed(occ, shenbingId, Wearing({weapon_id, dress_id})), 0);
}

void OmbrinUIAvatar::ShowPlayerAvatarEx(std::int32_t occ, std::int32_t shenbing_id, std::int32_t fashion_id,
                                        std::int32_t wing_id, const OnLoadActorComplete& loaded) {
    RemoveEntity();
    // Unlike ShowPlayerAvatar, this also drops the magic weapon and the turn left from before.
    m_fabao.Clear();
    m_rotation = NoRotation;
    Show(Dressed(occ, shenbing_id, Wearing({fashion_id})), 0, loaded);
    // Has to follow Show, since wings are only made when m_model holds a body.
    AddWingAvatar(wing_id);
}

void OmbrinUIAvatar::ShowPlayerMountAvatar(std::int32_t occ, std::int32_t shenbing_id, std::int32_t fashion_id,
                                           std::int32_t mount_id, const OnLoadActorComplete& loaded) {
    RemoveEntity();
    m_fabao.Clear();
    m_rotation = NoRotation;
    const PanelFigure rider = Dressed(occ, shenbing_id, Wearing({fashion_id}));
    if (!rider.body)
        return;
    // Taken without Show, so that the camera is set up once, for the mount, and `loaded` isn't
    // given to the rider as well.
    m_model.Take(rider.body, rider.missing);
    SeatOnMount(mount_id, loaded);
    // There was no mount to be had, so the player stands by himself and `loaded` goes with him. It
    // is handed to one of the two figures, not both.
    if (!m_mount.Get())
        Show(rider, 0, loaded);
}

void OmbrinUIAvatar::SeatOnMount(std::int32_t mountId, const OnLoadActorComplete& loaded) {
    const std::optional<PanelFigure> mount = Companion<CfgMountSheet>(mountId);
    if (!mount || !mount->body)
        return;
    const CfgMountClientInfo& client = FindSheet<CfgMountSheet>(mountId)->client_info();
    m_mountFabaoHeight = client.fabao_head_height();
    mount->body->m_EntityID = mountId;
    // From here on Front() is the mount, so Stand below places it and not the rider.
    m_mount.Take(mount->body, mount->missing);
    if (mount->avatar != 0)
        m_avatarId = mount->avatar;
    Stand();
    // The rider is joined after the mount has been moved to its place, bone to bone as the mount's
    // record says.
    mount->body->AttachActorInstance(m_model.Get(), client.mount_stickbone(),
                                     {.bone = client.creature_stickbone(), .isImmediate = true});
    Decorate(*mount);
    PlaySoundOf(*mount);
    mount->body->InitSimpleAniFsm(mount->animations);
    // The rider needs his layer and a look at the magic weapon too, but the caller is told when
    // the mount has come.
    WhenLoaded(m_model.Get(), {});
    WhenLoaded(mount->body, loaded);
}

void OmbrinUIAvatar::ShowShenbingAvatarEx(std::int32_t sheetID, std::int32_t occu, const OnLoadActorComplete& loaded) {
    RemoveEntity();
    m_rotation = NoRotation;
    const auto* const weapon = FindSheet<CfgShenbing>(sheetID);
    // Nothing is shown then, but the figure before is gone already.
    if (!weapon || !weapon->has_client())
        return;
    PanelFigure figure;
    figure.body = Common::PlayerInstanceUtils::CreateInstance(
        sheetID, Common::ShenbingAttachManager::GetPlayerOccByWeapon(occu, weapon->occu()), {},
        {.priorityType = Common::EActorPriorityType::EActorPriority_Story,
         .layer = Layer(),
         .is_ui_weapon = true,
         .in_ui = true},
        figure.missing);
    Show(figure, sheetID, loaded);
}

// Creatures, and what belongs to players.

void OmbrinUIAvatar::ShowAvatarByNpcID(std::int32_t sheetID, bool attachFx, const OnLoadActorComplete& loaded) {
    RemoveEntity();
    // The turn is kept from the figure before, while companions start facing the front.
    const std::optional<PanelFigure> figure = CreatureFigure(sheetID, "stand");
    if (!figure || !figure->body)
        return;
    Show(*figure, sheetID, loaded);
    figure->body->PlayAnimation("stand");
    if (attachFx)
        Decorate(*figure);
}

void OmbrinUIAvatar::ShowAvatarByNpcID(std::int32_t sheetID, std::int32_t afx) {
    RemoveEntity();
    std::optional<PanelFigure> figure = CreatureFigure(sheetID);
    if (!figure)
        return;
    // Replaces the effects of the creature's own record, so 0 means none at all.
    figure->effects = afx;
    Show(*figure, sheetID);
    Decorate(*figure);
}

template <class Sheet>
std::optional<PanelFigure> OmbrinUIAvatar::Companion(std::int32_t id) const {
    // Wings ask for a kind of effect of their own; the other companions use that of panels.
    const EFxType type = std::is_same_v<Sheet, CfgWingSheet> ? EFxType::EFx_UserChibang : EFxType::EFx_UI;
    auto figure = CompanionFigure<Sheet>(id, PanelWish(Layer(), type));
    if (figure && figure->body)
        figure->body->GetObject().SetLayer(Layer());
    return figure;
}

template <class Sheet>
void OmbrinUIAvatar::ShowCompanion(std::int32_t id, const OnLoadActorComplete& loaded) {
    RemoveEntity();
    m_rotation = NoRotation;
    const std::optional<PanelFigure> figure = Companion<Sheet>(id);
    if (!figure)
        return;
    Show(*figure, id, loaded);
    Decorate(*figure);
    // Set after Show, because RemoveEntity above has emptied it. Without a body it stays empty, so
    // the next ShowAvatarByMountID tries again.
    if (std::is_same_v<Sheet, CfgMountSheet> && figure->body) {
        m_shownMount = id;
        PlaySoundOf(*figure);
    }
}

void OmbrinUIAvatar::ShowAvatarByMountID(std::int32_t sheetID) {
    // An empty m_shownMount differs from every id, so the first call shows the mount.
    if (m_shownMount != sheetID)
        ShowCompanion<CfgMountSheet>(sheetID, {});
}

void OmbrinUIAvatar::ShowMountAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    ShowCompanion<CfgMountSheet>(sheetID, loaded);
    // RemoveEntity has emptied the place, so a figure here means that this very mount was made and
    // has a record.
    if (m_model.Get())
        m_model.Get()->InitSimpleAniFsm(FindSheet<CfgMountSheet>(sheetID)->client_info().ui_simplefsm_id());
}

void OmbrinUIAvatar::ShowWingAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    // The wings are the main figure here, so it is m_model that must become visible, not m_wings.
    ShowCompanion<CfgWingSheet>(sheetID, SeenWhole(m_model, loaded));
    if (m_model.Get())
        m_model.Get()->PlayAnimation("stand");
}

void OmbrinUIAvatar::ShowFabaoAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    ShowCompanion<CfgFabaoSheet>(sheetID, loaded);
}

void OmbrinUIAvatar::ShowPetAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    ShowCompanion<CfgPetSheet>(sheetID, loaded);
}

// Beside it.

void OmbrinUIAvatar::AddWingAvatar(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    // Old wings go first, even if no new ones can be made. What is shown is otherwise untouched.
    m_wings.Clear();
    const std::optional<PanelFigure> wings =
        m_model.Get() ? Companion<CfgWingSheet>(sheetID) : std::optional<PanelFigure>();
    if (!wings || !wings->body)
        return;
    wings->body->m_EntityID = sheetID;
    m_wings.Take(wings->body, wings->missing);
    HangWings(m_model.Get(), wings->body, sheetID);
    wings->body->PlayAnimation("stand");
    WhenLoaded(wings->body, SeenWhole(m_wings, loaded));
}

void OmbrinUIAvatar::AddFabaoAvatar(std::int32_t sheetID, const OnLoadActorComplete& loaded) {
    m_fabao.Clear();
    const std::optional<PanelFigure> fabao =
        m_model.Get() ? Companion<CfgFabaoSheet>(sheetID) : std::optional<PanelFigure>();
    if (!fabao || !fabao->body)
        return;
    // PlaceMagicWeapon looks up the record by this id, so it is set before any call to that.
    fabao->body->m_EntityID = sheetID;
    m_fabao.Take(fabao->body, fabao->missing);
    Decorate(*fabao);
    WhenLoaded(fabao->body, loaded);
    // Placed at once for a figure that is there already, and again whenever one of the two has
    // loaded.
    PlaceMagicWeapon();
}

void OmbrinUIAvatar::PlaceMagicWeapon() const {
    if (!m_fabao.Get() || !m_model.Get())
        return;
    const CfgFabaoClientInfo& client = FindSheet<CfgFabaoSheet>(m_fabao.Get()->m_EntityID)->client_info();
    const Vector3 bone = m_model.Get()->GetBoneOrSelf(static_cast<EBoneType>(client.fabao_stickbone()))->Position();
    // All in world space: with the bone at y -2498.5, an offset of 0.3 and a mount height of 0.5
    // it floats at -2497.7.
    m_fabao.Get()->GetTransform().SetPosition(bone + Utils::Str2Vec3(client.pos_offset()) +
                                              Vector3(0, m_mountFabaoHeight, 0));
}

void OmbrinUIAvatar::RemoveExtraInstance() {
    m_wings.Clear();
    m_fabao.Clear();
    m_mountFabaoHeight = 0;
    if (!m_mount.Get())
        return;
    // The rider is detached before the mount is cleared. With m_mount empty, Front() is the rider,
    // and Stand puts him in the mount's place.
    m_mount.Get()->UnattachInstance(m_model.Get());
    m_mount.Clear();
    if (m_model.Get())
        Stand();
}

void OmbrinUIAvatar::SetCameraType(const std::string& cameraTypeStr) {
    if (cameraTypeStr == "Perspective")
        m_CameraType = ECameraType::Perspective;
    else if (cameraTypeStr == "Orthographic")
        m_CameraType = ECameraType::Orthographic;
    else
        engine::LogError("{0} is no type of camera", cameraTypeStr);
}

// Turning.

void OmbrinUIAvatar::OnDrag(Object&, engine::Vector2 delta) {
    if (!Front() || !m_CanRotate)
        return;
    engine::Transform& figure = Front()->GetTransform();
    // A drag of 30 to the right turns by -30 about the up axis.
    figure.Turn(engine::Up, -delta.x);
    m_rotation = figure.LocalRotation();
    // The hand wins over a timed turn, which would otherwise overwrite this in the next frame.
    m_turn.reset();
}

void OmbrinUIAvatar::SetAvatarRotate(float angle, float time) {
    if (!Front() || !m_CanRotate)
        return;
    m_turn = Turn{engine::Clock::UnscaledTime(), time, Front()->GetTransform().LocalEulerAngles(), {0, angle, 0}};
    // The first step is taken now, so a turn of zero seconds is finished before this returns.
    EachFrame();
}

void OmbrinUIAvatar::EachFrame() {
    if (!m_turn || !Front())
        return;
    // Subtracted as doubles, so short steps stay exact after a long run. Unscaled time lets it
    // turn even when game time is slowed.
    const auto passed = static_cast<float>(engine::Clock::UnscaledTime() - m_turn->start);
    const float part = m_turn->length > 0 ? engine::Clamp01(passed / m_turn->length) : 1.0f;
    // From 90 to 30 degrees in 2 seconds, half a second gives a part of 0.25 and an angle of 75.
    m_rotation = engine::Euler(engine::Lerp(m_turn->from, m_turn->to, part));
    Front()->GetTransform().SetLocalRotation(m_rotation);
    if (part >= 1)
        m_turn.reset();
}

}
