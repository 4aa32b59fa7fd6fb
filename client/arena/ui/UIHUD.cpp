/*
 * Refreshes the player's readouts each frame and lays arrows at the canvas edge toward reward
 * boxes out of view. The list of boxes is kept by an event that is subscribed at creation and not
 * ended on disabling, while level-ups are heard only while enabled. Going from the nearest box
 * outward, the places of player and box are projected onto the canvas and the line between them is
 * cut at its edge. Arrows left over are switched off.
 */
#include "client/arena/ui/UIHUD.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/characters/effects/FxManager.h"
#include "engine/base/Format.h"

namespace Vortak_UI {

using engine::Bind;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;
using Vortak::ArenaContext;

namespace {

void SetText(const Ref<engine::Text>& text, std::string value) {
    if (text)
        text->SetText(std::move(value));
}

void SetShare(const Ref<engine::Slider>& bar, int part, int whole) {
    // A whole of zero or less gives an empty bar instead of a division by zero.
    if (bar)
        bar->SetShare(whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0);
}

}

void UIHUD::Created() {
    InterfaceComponent::Created();
    // Boxes come back before this does when the arena was hidden.
    m_boxChanges = ArenaContext::Get().events.onRewardBoxChange.Subscribe(Bind<&UIHUD::OnRewardBoxChange>(this));
}

void UIHUD::Enabled() {
    m_levelUps = ArenaContext::Get().events.onPlayerLevelUp.Subscribe(Bind<&UIHUD::OnPlayerLevelUp>(this));
}

void UIHUD::Disabled() {
    m_levelUps.End();
}

std::string UIHUD::TimeText(float seconds) {
    // The fraction is cut off and negative time counts as zero: 65.9 seconds become 65, which
    // reads 1:05.
    const int whole = std::max(0, static_cast<int>(seconds));
    return engine::Format("Time Left: {0}:{1:00}", whole / 60, whole % 60);
}

void UIHUD::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    const bool hasTimer = arena.control && arena.control->enableTimer;
    SetText(lbTimer, hasTimer ? TimeText(arena.control->GetRemainingDuration()) : "");
    const Ref<Vortak::UnitPlayer> player = arena.Player();
    // Starts behind the arrows that PointAtBoxes has used; without a player it starts at 0, and
    // all go out.
    for (std::size_t i = player ? PointAtBoxes(player->GetTransform().Position()) : 0; i < findList.size(); ++i)
        findList[i]->SetEnabled(false);
    if (player) {
        ShowPlayer(*player);
    } else {
        SetShare(sliderHPBar, 0, 0);
        SetText(lbHP, "0/0");
    }
}

void UIHUD::ShowPlayer(const Vortak::UnitPlayer& player) const {
    const auto manager = ArenaContext::Get().manager;
    const int full = player.GetFullHitPoint(), fullEnergy = player.GetFullEnergy();
    SetShare(sliderHPBar, player.hitPoint, full);
    SetText(lbHP, engine::Format("{0}/{1}", std::max(0, player.hitPoint), full));
    SetShare(sliderEnergyBar, player.energy, fullEnergy);
    SetText(lbEnergy, engine::Format("{0}/{1}", player.energy, fullEnergy));
    SetText(lbLevel, std::to_string(player.level));
    SetShare(sliderExpBar, player.currExp, manager ? manager->GetLevelExp(player.level) : 0);
}

Vector2 UIHUD::PlaceOf(Vector3 scenePoint) const {
    const auto manager = ArenaContext::Get().manager;
    if (!manager || !manager->cam)
        return Vector2(0);
    const Vector3 seen = manager->cam->WorldToViewport(scenePoint);
    // The viewport runs from 0 to 1. Behind the camera the projection comes out mirrored, so it is
    // turned about the middle: 0.3 becomes 0.7, which on a canvas 800 wide lies 160 to the right
    // of the centre.
    const Vector2 share = seen.z < 0 ? Vector2(1) - Vector2(seen) : Vector2(seen);
    return (share - Vector2(0.5f)) * GetRectTransform().Size();
}

// Takes the part of the way at which each axis meets its edge, and goes the smaller one. In a
// rectangle of 800 by 600, the way from (0, 0) to (800, 300) meets the side at 0.5 and the top at
// 1, so it leaves at (400, 150).
std::optional<Vector2> UIHUD::LeavesAt(Vector2 from, Vector2 to, Vector2 size) {
    const Vector2 half = size / 2.0f, way = to - from;
    // The start must lie strictly inside, while an end right on the edge still counts as inside.
    const bool startsInside = std::abs(from.x) < half.x && std::abs(from.y) < half.y;
    const bool endsInside = std::abs(to.x) <= half.x && std::abs(to.y) <= half.y;
    if (!startsInside || endsInside)
        return {};
    // The nearer of the two edges that lie ahead.
    const auto part = [](float start, float along, float edge) {
        // The sign of the movement picks the edge ahead. An axis without movement gives 1, the
        // whole way, so that the other axis decides and nothing is divided by zero.
        return along == 0 ? 1.0f : (std::copysign(edge, along) - start) / along;
    };
    return from + way * std::min(part(from.x, way.x, half.x), part(from.y, way.y, half.y));
}

std::size_t UIHUD::PointAtBoxes(Vector3 player) {
    // Null entries must go before the sort, which reads the transform of each box.
    std::erase(m_boxes, nullptr);
    std::ranges::sort(m_boxes, {}, [player](const Ref<engine::Object>& box) {
        return engine::Distance(box->GetTransform().Position(), player);
    });
    std::size_t arrows = 0;
    // A box in sight uses no arrow, so the same arrow is offered to the next box.
    for (auto box = m_boxes.begin(); box != m_boxes.end() && arrows < findList.size(); ++box) {
        if (PointAt(*findList[arrows], (*box)->GetTransform().Position(), player))
            ++arrows;
    }
    return arrows;
}

bool UIHUD::PointAt(engine::Graphic& arrow, Vector3 box, Vector3 player) const {
    // The target is drawn back toward the player in scene units before it is projected, so whether
    // it is in sight is judged at that point and not at the box itself.
    const Vector2 from = PlaceOf(player), to = PlaceOf(box - engine::Normalized(box - player) * targetOffset);
    const std::optional<Vector2> edge = LeavesAt(from, to, GetRectTransform().Size());
    if (!edge)
        return false;
    arrow.SetEnabled(true);
    arrow.GetTransform().SetLocalPosition(Vector3(*edge, 0));
    // An arrow that isn't turned is taken to point up.
    arrow.GetTransform().SetLocalRotation(
        engine::FromToRotation(engine::Up, Vector3(engine::Normalized(to - from), 0)));
    return true;
}

void UIHUD::OnRewardBoxChange(bool isThere, engine::Object& box) {
    // Erasing first keeps a box that is announced twice from being listed twice.
    std::erase(m_boxes, Ref<engine::Object>(box));
    if (isThere)
        m_boxes.emplace_back(box);
}

void UIHUD::OnPlayerLevelUp(Vortak::UnitPlayer& player) {
    using Ombrin::Common::FxManager;
    // An empty instance goes to the cache, and the exchange clears the member so that another is
    // fetched below. One that isn't empty is simply played again.
    if (m_levelUp && m_levelUp->empty())
        FxManager::GetInstance().AddCache(std::exchange(m_levelUp, nullptr));
    if (!m_levelUp) {
        m_levelUp = FxManager::GetInstance().GetFxInstance("o_upgrade_01", Ombrin::Common::EFxType::EFx_Scene);
        if (!m_levelUp)
            return;
        m_levelUp->GetTransform().SetParent(&player.GetTransform(), engine::Keep::LocalPlace);
        m_levelUp->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    }
    m_levelUp->Play();
}

void UIHUD::Fields(engine::FieldList& fields) {
    fields.Add("lbTimer", &UIHUD::lbTimer);
    fields.Add("lbLevel", &UIHUD::lbLevel);
    fields.Add("lbHP", &UIHUD::lbHP);
    fields.Add("lbEnergy", &UIHUD::lbEnergy);
    fields.Add("sliderHPBar", &UIHUD::sliderHPBar);
    fields.Add("sliderEnergyBar", &UIHUD::sliderEnergyBar);
    fields.Add("sliderExpBar", &UIHUD::sliderExpBar);
    fields.Add("targetOffset", &UIHUD::targetOffset);
    fields.Add("findList", &UIHUD::findList);
}

}
