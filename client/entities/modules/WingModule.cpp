/*
 * Builds the wing model a character wears, hangs it on the owner's dressed body and decides frame
 * by frame whether it is seen. ChangeWing leads through BuildWing, which releases the old model
 * first. OnUpdate then drives three clocks in m_state: the phases of being there or away, the fade
 * between them, and the appearing animation. The sheet that gives the flying speeds is kept apart
 * and needs no model.
 */
#include "client/entities/modules/WingModule.h"

#include "client/characters/models/LingqiManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/world/ways/FlyManager.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using Common::ActorManager;
using Common::EFxType;
using Common::FindSheet;
using Common::Config::CfgWingClientInfo;
using Common::Config::CfgWingSheet;

namespace {

// The sheet holds thousandths, so 4500 gives 4.5 units a second. Without a sheet the speed is 0.
float FlySpeed(const CfgWingSheet* wing, float (CfgWingSheet::*speed)() const) {
    return wing ? (wing->*speed)() / 1000 : 0;
}

}

// Without a sheet this gives the empty default message, so callers read zeros and empty strings
// instead of checking for null.
const CfgWingClientInfo& WingModule::Info() const {
    return m_state.sheet ? m_state.sheet->client_info() : CfgWingClientInfo::default_instance();
}

// An empty message would answer 0, which could be taken for a real type, hence the separate -1.
int WingModule::ride_type() const {
    return m_state.sheet && m_state.sheet->has_client_info() ? Info().ride_type() : -1;
}

int WingModule::disable_type() const {
    return m_state.sheet && m_state.sheet->has_client_info() ? Info().disable_type() : -1;
}

// The id is kept even if BuildWing fails, so asking for the same id again does nothing here.
void WingModule::ChangeWing(std::int32_t wingId) {
    if (wingId == m_state.id)
        return;
    m_state.id = wingId;
    m_state.sheet = FindSheet<CfgWingSheet>(wingId);
    BuildWing();
}

void WingModule::ChangeSpeedWing(std::int32_t wingId) {
    m_state.speedSheet = FindSheet<CfgWingSheet>(wingId);
}

float WingModule::GetFlySpeed() const {
    return FlySpeed(m_state.speedSheet, &CfgWingSheet::fly_speed);
}

float WingModule::GetFlySkillSpeed() const {
    return FlySpeed(m_state.speedSheet, &CfgWingSheet::fly_skill_speed);
}

float WingModule::GetFlyGlidingSpeed() const {
    return FlySpeed(m_state.speedSheet, &CfgWingSheet::fly_gliding_speed);
}

// False means that there are no wings at all now, since the old ones go before anything new is
// tried.
bool WingModule::BuildWing() {
    ReleaseWing();
    if (!m_ownerEntity.dressedBody())
        return false;
    const bool isUser = m_ownerEntity.IsUser();
    const bool isInWardrobe = m_ownerEntity.entityType() == EEntityType::Wardrobe_Player;
    CompanionModels::Wish wish;
    wish.priority =
        isUser ? Common::EActorPriorityType::EActorPriority_UserOwn : Common::EActorPriorityType::EActorPriority_Player;
    wish.fxType = isUser ? EFxType::EFx_UserChibang : isInWardrobe ? EFxType::EFx_UI : EFxType::EFx_PlayerChibang;
    wish.layer = m_ownerEntity.layerMask();
    auto model = CompanionModels::Create(m_state.sheet, wish);
    if (!model.body)
        return false;
    // This may be another sheet than the one asked for. Info() has to describe the model that is
    // shown, so it is replaced before Attach and the times below read it, while m_state.id keeps
    // the wish.
    m_state.sheet = model.sheet;
    m_state.body = model.body;
    m_state.effects = std::move(model.effects);
    CheckNeedMiniResUpdate(model.missing);
    ObjectCommonUtils::SetObjLayer(engine::Ref(model.body->GetObject()), m_ownerEntity.layerMask(), true);
    Attach();

    m_state.thereFor = engine::Random::Range(Info().min_show_time(), Info().max_show_time());
    m_state.awayFor = engine::Random::Range(Info().min_hide_time(), Info().max_hide_time());
    ChangeShowAlphaState(!m_ownerEntity.isFlying());
    // Comes after the line above, which may end in ResetAnim and show the wings even while the
    // owner drops.
    ShowWing(!m_ownerEntity.isDroping());
    model.body->AddLoadedCallback(engine::Bind<&WingModule::LoadedCallBack>(this));
    return true;
}

void WingModule::Attach() {
    const auto owner = m_ownerEntity.dressedBody();
    if (!owner || !m_state.body)
        return;
    owner->AttachActorInstance(m_state.body, Info().wing_stickbone(),
                               {Info().wing_anchors(), Utils::Str2Vec3(Info().stick_offset())});
    m_state.body->GetObject().SetActive(true);
}

// The model itself is kept, so Attach can hang it on another body.
void WingModule::UnAttach() {
    const auto owner = m_ownerEntity.dressedBody();
    if (owner && m_state.body)
        owner->UnattachInstance(m_state.body);
}

void WingModule::ReleaseWing() {
    for (const std::int32_t effect : std::exchange(m_state.effects, {}))
        Common::AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
    // Needs m_state.body, which the next line empties.
    UnAttach();
    ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_state.body, nullptr));
    CheckNeedMiniResUpdate({});
}

void WingModule::Clear() {
    // Has to run before m_state is wiped, which holds the only handles to the model and its
    // effects.
    ReleaseWing();
    BaseEntityModule::Clear();
    m_state = {};
}

void WingModule::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    // A default pair may have stood in for them.
    m_state.sheet = FindSheet<CfgWingSheet>(m_state.id);
    BuildWing();
}

void WingModule::LoadedCallBack(bool success) {
    if (success && m_state.body)
        ResetAnim();
}

// Does not ask whether the owner flies; ShowWing does that itself.
bool WingModule::IsHiddenOnGround() const {
    return Info().disable_apper() || (m_ownerEntity.IsUser() ? s_TmpDisableUserFacade : s_TmpDisablePlayerFacade);
}

// A wish to show may be refused: swimming hides the wings, and so do the settings on the ground,
// but not in flight.
void WingModule::ShowWing(bool isShow) {
    if (!m_state.body)
        return;
    const bool isSeen =
        isShow && !FlyManager::GetInstance().is_swim() && (m_ownerEntity.isFlying() || !IsHiddenOnGround());
    m_state.body->GetObject().SetActive(isSeen);
    if (isSeen)
        PlayAnim(LingqiManager::WingStandAnim());
}

// Compares first, so that repeated calls do not start the standing animation again on wings
// already seen.
void WingModule::TryShow(bool isShow) {
    if (m_state.body && m_state.body->GetObject().IsActive() != isShow)
        ShowWing(isShow);
}

void WingModule::ChangeShowAlphaState(bool comesAndGoes) {
    if (comesAndGoes != m_state.comesAndGoes)
        ResetShowAlphaState(comesAndGoes);
}

// Without a model the flag stays as it was; BuildWing asks for the right one again.
void WingModule::ResetShowAlphaState(bool comesAndGoes) {
    if (!m_state.body)
        return;
    m_state.comesAndGoes = comesAndGoes;
    ResetAnim();
}

// The callers make sure that there is a body.
void WingModule::ResetAnim() {
    m_state.isThere = true;
    m_state.seconds = 0;
    m_state.fade.reset();
    m_state.body->PlayAlphaEffect(1);
    ShowWing(true);
    m_ownerEntity.stateManager().animator().ReplayAni();
}

bool WingModule::PlayAnim(const std::string& animName, const Common::Playing& playing) {
    return m_state.body && m_state.body->PlayAnimation(animName, playing);
}

void WingModule::OnUpdate(float /*deltaTime*/) {
    // UpdateFade and UpdateBirth use the body without a check of their own and rely on this one.
    if (m_ownerEntity.isUseFake() || !m_state.body || m_state.id == 0)
        return;
    if (m_state.comesAndGoes) {
        UpdatePhase(engine::Clock::FrameTime());
        UpdateFade(engine::Clock::FrameTime());
    }
    if (!m_ownerEntity.isFlying())
        UpdateBirth();
}

// The length drawn at a turn is for the next phase of the kind that just ended. With thereFor 10
// and awayFor 5, the wings leave after 10 seconds, a new thereFor is drawn, and the 5 seconds
// begin to count.
void WingModule::UpdatePhase(float frameTime) {
    if (m_ownerEntity.IsDead())
        return;
    m_state.seconds += frameTime;
    if (m_state.seconds < (m_state.isThere ? m_state.thereFor : m_state.awayFor))
        return;
    m_state.seconds = 0;
    if (m_state.isThere)
        m_state.thereFor = engine::Random::Range(Info().min_show_time(), Info().max_show_time());
    else
        m_state.awayFor = engine::Random::Range(Info().min_hide_time(), Info().max_hide_time());
    m_state.isThere = !m_state.isThere;
    // The phases go on turning while the wings are hidden, only without a fade.
    if (IsHiddenOnGround())
        return;
    m_state.fade = Fade{m_state.isThere};
    if (!m_state.isThere)
        return;
    // Activates the object that the last fade switched off. It also plays the standing animation,
    // so the appearing one has to follow.
    ShowWing(true);
    PlayAnim(LingqiManager::WingBornAnim(), {.restart = true});
    m_state.isBeingBorn = m_state.isJustBorn = true;
}

void WingModule::UpdateFade(float frameTime) {
    if (!m_state.fade || IsHiddenOnGround())
        return;
    Fade& fade = *m_state.fade;
    fade.seconds += frameTime;
    const float length = fade.isAppearing ? Info().appear_anim_time() : Info().disappear_anim_time();
    // With a length of 2, half a second gives 0.25: an alpha of 0.25 when appearing, 0.75 when
    // leaving. A length of 0 ends the fade at once.
    const float part = length > 0 ? engine::Clamp01(fade.seconds / length) : 1;
    m_state.body->PlayAlphaEffect(fade.isAppearing ? part : 1 - part);
    if (part < 1)
        return;
    // Read before the reset, which destroys what fade refers to.
    const bool isGone = !fade.isAppearing;
    m_state.fade.reset();
    if (isGone)
        ShowWing(false);
}

void WingModule::UpdateBirth() {
    // The first call after a birth comes in the same frame and only uses up isJustBorn; the end of
    // the animation is asked for from the next one on.
    if (!m_state.isBeingBorn || std::exchange(m_state.isJustBorn, false) || !m_state.body->IsAnimationPlayEnd())
        return;
    m_state.isBeingBorn = false;
    PlayAnim(LingqiManager::WingStandAnim());
}

}
