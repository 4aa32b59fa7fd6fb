/*
 * Builds the smallest arena in which bullets and enemies can act, and gives tests the means to
 * fill it. The constructor registers the component types, lays the floor, and sets up the manager
 * with its tables and the player. Tests then add effects, abilities, templates and enemies, and
 * drive everything forward with Pass.
 */
#include "tests/support/arena/ArenaWorld.h"

#include "client/arena/ArenaTypes.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

namespace Vortak {

using engine::Object;
using engine::Ref;
using engine::Vector3;

ArenaWorld::ArenaWorld() {
    AddArenaTypes();
    engine::AddPhysicsTypes();
    const Ref<Object> floor = Object::Create("floor");
    floor->SetLayer(ArenaLayer::Terrain);
    const auto ground = floor->AddComponent<engine::BoxCollider>();
    ground->SetSize({2000, 1, 2000});
    // The box is one unit high, so a centre at -0.5 puts its upper face at height 0.
    ground->SetCentre({0, -0.5f, 0});

    const Ref<Object> host = Object::Create("arena");
    manager = host->AddComponent<ZarnSceneManager>();
    manager->effetcts = engine::MakeAsset<Effect_DB>();
    manager->effetcts->effectList.emplace_back();
    manager->skills = engine::MakeAsset<Ability_DB>();
    host->AddComponent<GameControl>();
    host->AddComponent<ObjectPoolManager>();
    const Ref<Object> figure = Object::Create("player", &host->GetTransform());
    figure->AddComponent<engine::SphereCollider>()->SetTrigger(true);
    player = figure->AddComponent<UnitPlayer>();
    player->hitPointFull = 100;
    // One frame goes by before the test gets the world.
    Pass(0.02);
}

ArenaWorld::~ArenaWorld() {
    engine::EndServices();
}

Effect& ArenaWorld::AddEffect(int id) {
    Effect& effect = manager->effetcts->effectList.emplace_back();
    effect.ID = id;
    return effect;
}

AbilityData& ArenaWorld::AddAbility(int id) {
    AbilityData& ability = manager->skills->abilityList.emplace_back();
    ability.ID = id;
    return ability;
}

ObjectPoolManager::Template ArenaWorld::Template(std::string_view content) {
    std::string error;
    const auto json = engine::Json::Parse(content, &error);
    if (!json)
        throw std::runtime_error(error);
    // The callback answers null whatever it is asked for, so a description has to do without
    // references that need resolving.
    return engine::MakeAsset<engine::ObjectTemplate>(
        engine::ObjectContent::Read(*json, [](auto&&...) { return nullptr; }));
}

ObjectPoolManager::Template ArenaWorld::Volley(int bullets, const std::string& volleyFields,
                                               const std::string& bulletFields) {
    // The fields go in as they are between the braces, so callers pass JSON members without
    // braces, and an empty text gives no fields. All bullets share one text; with 0 bullets the
    // list of children is empty.
    std::string children;
    for (int i = 0; i < bullets; ++i)
        children += std::string(i > 0 ? "," : "") + R"({"name": "bullet", "components": [
            {"type": "Vortak.Bullet", "fields": {)" +
                    bulletFields + R"(}},
            {"type": "Vortak.BulletTrigger"},
            {"type": "engine.BoxCollider", "fields": {"trigger": true}}]})";
    return Template(R"({"name": "volley", "components": [{"type": "Vortak.ShootParticle", "fields": {)" + volleyFields +
                    R"(}}], "children": [)" + children + "]}");
}

// Leaves the enemy unstarted, with its target set. The caller has to run DoStart, which AddEnemy
// does after its preparation.
Ref<UnitAI> ArenaWorld::MakeEnemy(Vector3 place) {
    const Ref<Object> object = Object::Create("enemy");
    object->SetLayer(ArenaLayer::AIUnit);
    object->GetTransform().SetPosition(place);
    object->AddComponent<engine::RigidBody>()->Freeze(engine::Axes::All(), engine::Axes::All());
    const auto capsule = object->AddComponent<engine::CapsuleCollider>();
    capsule->SetHeight(1);
    const Ref<UnitAI> enemy = object->AddComponent<UnitAI>();
    enemy->chr = capsule;
    enemy->target = player;
    enemy->tarTrans = &player->GetTransform();
    return enemy;
}

Ref<UnitAI> ArenaWorld::AddEnemy(Vector3 place, int hitPoints) {
    // The hit points are set in the preparation because that runs before DoStart.
    return AddEnemy(place, [hitPoints](UnitAI& enemy) { enemy.hitPointFull = hitPoints; });
}

void ArenaWorld::Pass(double seconds, double frame) {
    // Half a frame of slack keeps rounding errors in the sum from adding a step: 0.1 seconds at
    // 0.02 stop at 0.09, which makes five steps. Less than half a frame makes none.
    for (double passed = 0; passed < seconds - frame / 2; passed += frame)
        engine::Frame::Step(frame);
}

}
