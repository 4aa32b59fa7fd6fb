/*
 * Follows a character from the request for its parts to the finished model, and back into the
 * caches when it is removed. GetCharacterInstance returns at once; skeleton, meshes and animations
 * arrive while the world loads, and calls made before that are kept and carried out on the model.
 * Models are shared by way of the caches, so whatever one wearer changed must be undone before the
 * next gets it. The tests check this through the bones and children of the model, the user counts
 * of the resource managers and the bundles still open.
 */
#include <gmock/gmock.h>

#include "client/characters/actors/ActorAssembleManager.h"
#include "tests/support/characters/FigureWorld.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;
using Resource::ActorBoneResManager;
using Resource::ActorMeshResManager;
using Resource::ActorPrefabResManager;
using Resource::ActorResManager;
using Resource::EActorResType;

class DressingTest : public testing::Test {
protected:
    ActorManager& Actors() { return ActorManager::GetInstance(); }
    // The result has no model yet; that comes with m_world.Load. A fake one stays without a model
    // until it is shown.
    Ref<CharacterInstance> Show(const std::string& body, bool isFake = false) {
        return Actors().GetCharacterInstance(m_world.Dressed(body), isFake);
    }
    // Lists the direct children of the model in their order, each followed by a space. The model
    // must exist already.
    static std::string Parts(const Ref<CharacterInstance>& actor) {
        std::string parts;
        for (const Ref<Transform>& child : actor->actorObj()->GetTransform().Children())
            parts += child->GetObject().Name() + " ";
        return parts;
    }
    // How many use each resource, and how many objects wait in the caches.
    struct Held {
        int users = 0;
        std::size_t parked = 0;
        // Lets a whole state be compared with an empty Held in one check.
        friend bool operator==(const Held&, const Held&) = default;
    };
    // Sums over a fixed list of keys. A resource that is missing from the list would leak
    // unnoticed, so a new one used by these tests has to be added here.
    static Held HeldNow() {
        Held held;
        const std::pair<EActorResType, std::vector<const char*>> all[] = {
            {EActorResType::EActorRes_Bone, {"hero", "giant"}},
            {EActorResType::EActorRes_Mesh, {"robe", "coat", "sword", "hair"}},
            {EActorResType::EActorRes_Prefab, {"wolf", "lamp"}},
            {EActorResType::EActorRes_Animation, {"hero/stand", "hero/run", "hero/hit", "wolf/stand"}}};
        for (const auto& [type, keys] : all) {
            for (const char* const key : keys) {
                held.users += ActorResManager::Of(type).UserCount(key);
                held.parked += ActorResManager::Of(type).ParkedCount(key);
            }
        }
        return held;
    }

    FigureWorld m_world;
};

TEST_F(DressingTest, AModelIsPutTogetherFromItsParts) {
    std::vector<bool> told;
    const Ref<CharacterInstance> actor = Show("robe");
    actor->AddLoadedCallback(engine::Delegate<void(bool)>([&](bool isFine) { told.push_back(isFine); }));
    // The callback is registered and the model asked for, but nothing has been loaded yet.
    EXPECT_FALSE(actor->actorObj());
    m_world.Load();
    ASSERT_TRUE(actor->actorObj());
    EXPECT_THAT(told, testing::ElementsAre(true));
    EXPECT_EQ(Parts(actor), "Bip001 Pelvis body weapon ");
    EXPECT_TRUE(actor->IsAnimationPlaying("stand"));
    EXPECT_EQ(actor->GetBoneByIndex(EBoneType::RightWeapon)->GetObject().Name(), "Hand");
    // One that is missing is made above the feet, once.
    const Ref<Transform> head = actor->GetBoneByIndex(EBoneType::UI_HeadName);
    // The model has no bone for this index, so one is made 2 above its root. The second call
    // returns the same one instead of making another.
    EXPECT_EQ(head->LocalPosition(), Vector3(0, 2, 0));
    EXPECT_EQ(actor->GetBoneByIndex(EBoneType::UI_HeadName), head);
    // Not each missing bone is made up: this one stays empty, and callers have to expect that.
    EXPECT_FALSE(actor->GetBoneByIndex(EBoneType::Weiba));
}

TEST_F(DressingTest, WhatCannotBeLoadedIsTold) {
    std::vector<bool> told;
    const auto note = [&told](bool isFine) { told.push_back(isFine); };
    // The second name cannot be loaded, and without it there is no model at all. The missing body
    // further down only leaves a gap.
    const Ref<CharacterInstance> actor = Actors().GetCharacterInstance(m_world.Dressed("robe", "nobody"));
    actor->AddLoadedCallback(engine::Delegate<void(bool)>(note));
    m_world.Load();
    EXPECT_EQ(actor->actorResLoadType(), EActorResLoadType::EActorResLoad_Failed);
    // At once for those who ask later. A missing part is just left out.
    actor->AddLoadedCallback(engine::Delegate<void(bool)>(note));
    EXPECT_THAT(told, testing::ElementsAre(false, false));
    const auto clothes = m_world.Dressed("nothing");
    // Count is no element of its own but the number past the last one. The coat entered under it
    // does not appear among the parts.
    clothes->AddActorElementInfo(EActorElementType::EActorElement_Count, "coat");
    const Ref<CharacterInstance> naked = Actors().GetCharacterInstance(clothes);
    m_world.Load();
    EXPECT_EQ(Parts(naked), "Bip001 Pelvis weapon ");
}

// Whatever happens to a figure on the way: in the end nobody uses anything, and each object lies in its cache.
TEST_F(DressingTest, NothingIsLostOnTheWay) {
    using Step = void (*)(DressingTest&, CharacterInstance&);
    // The steps capture nothing, as only such lambdas turn into the plain function pointers of
    // Step. They can do so because the helpers of FigureWorld are static.
    const Step load = [](DressingTest&, CharacterInstance&) { FigureWorld::Load(); };
    const Step coat = [](DressingTest&, CharacterInstance& actor) {
        actor.ChangeActorRes(FigureWorld::Dressed("coat"));
    };
    const Step robe = [](DressingTest&, CharacterInstance& actor) {
        actor.ChangeActorRes(FigureWorld::Dressed("robe"));
    };
    const Step wolf = [](DressingTest&, CharacterInstance& actor) { actor.ChangeActorRes(FigureWorld::Wolf()); };
    // True hides the actor and false shows it again.
    const Step hide = [](DressingTest&, CharacterInstance& actor) { actor.ChangeShowState(true); };
    const Step show = [](DressingTest&, CharacterInstance& actor) { actor.ChangeShowState(false); };
    const Step run = [](DressingTest&, CharacterInstance& actor) {
        actor.PlayAnimation("run", {.crossFadeTime = 200});
    };
    // Several rows end without a load, so the actor is removed while parts are still on their way.
    // Others change clothes twice before anything arrives, or hide the actor in the middle of a
    // change.
    const std::vector<Step> sequences[] = {
        {load},
        {},
        {load, coat, load},
        {load, coat, robe, load},
        {load, coat},
        {coat, wolf, load},
        {load, wolf, load, robe, load},
        {load, run, hide, coat, load, show, load},
        {hide, load, show, hide, show},
        {load, run, load, coat, wolf, coat},
    };
    for (const auto& sequence : sequences) {
        // Gives the index of the failing row. The loop must go by reference, since the address of
        // a copy would not lie within the array.
        SCOPED_TRACE(&sequence - sequences);
        const Ref<CharacterInstance> actor = Show("robe");
        for (const Step step : sequence)
            step(*this, *actor);
        Actors().RemoveActorInstance(actor);
        // Lets everything still under way arrive after the removal. Late parts have to be given
        // back although nobody waits for them any more.
        m_world.Load();
        EXPECT_FALSE(actor);
        EXPECT_EQ(HeldNow().users, 0);
        // One of each is enough for all of them.
        EXPECT_LE(ActorBoneResManager::GetInstance().ParkedCount("hero"), 1u);
        EXPECT_LE(ActorMeshResManager::GetInstance().ParkedCount("robe"), 1u);
        EXPECT_LE(ActorMeshResManager::GetInstance().ParkedCount("coat"), 1u);
        EXPECT_LE(ActorPrefabResManager::GetInstance().ParkedCount("wolf"), 1u);
    }
    // Empties the caches as well. Only now can both numbers be zero and the bundle closed; before
    // this, objects may rightly wait there.
    Actors().ClearAllUselessRes(false);
    EXPECT_EQ(HeldNow(), Held());
    EXPECT_FALSE(m_world.IsOpen("prefab/character/bone/hero.bundle"));
}

TEST_F(DressingTest, TheOldClothesStayUntilTheNewOnesAreThere) {
    const Ref<CharacterInstance> actor = Show("robe");
    m_world.Load();
    const Ref<Object> model = actor->actorObj();
    actor->PlayAnimation("run");
    actor->ChangeActorRes(m_world.Wolf());
    // The change only starts the loading. Until the wolf is complete, the actor keeps the old
    // model and never stands there without one.
    EXPECT_EQ(actor->actorObj(), model);
    m_world.Load();
    EXPECT_EQ(actor->actorObj()->Name(), "wolf");
    EXPECT_FALSE(model->IsActiveInScene());
    // The run asked of the old model does not carry over to the wolf, which begins by standing.
    EXPECT_TRUE(actor->IsAnimationPlaying("stand"));
}

TEST_F(DressingTest, TheNextWearerGetsTheModelAsItWas) {
    const Ref<CharacterInstance> first = Show("robe");
    m_world.Load();
    const Ref<Object> model = first->actorObj();
    const Ref<Transform> hand = first->GetBoneByName("Hand");
    const Ref<Object> lantern = Object::Create("lantern");
    // Other players' hair stands still.
    const Ref<engine::SpringBone> hair = hand->GetObject().AddComponent<engine::SpringBone>();
    // Takes effect when a model is put on, which is why the actor changes into the same clothes
    // again. He gets the same object back, now with the hair switched off.
    first->m_EntityType = EEntityType::Player;
    first->ChangeActorRes(m_world.Dressed("robe"));
    m_world.Load();
    ASSERT_EQ(first->actorObj(), model);
    EXPECT_FALSE(hair->IsEnabled());
    // From here on the model is changed in each way that must not reach the next wearer: a moved
    // and scaled bone, a foreign object below it, a stopped animator and a hidden part.
    first->SetAttachBoneParam("Hand", {5, 5, 5}, {0, 90, 0}, {2, 2, 2});
    lantern->GetTransform().SetParent(hand.Get());
    first->PauseAnimation(true);
    first->SetElementActive(EActorElementType::EActorElement_Weapon, false);
    Actors().RemoveActorInstance(first);

    const Ref<CharacterInstance> second = Show("robe");
    m_world.Load();
    // If this were another object, the checks below would prove nothing, so the test stops here.
    ASSERT_EQ(second->actorObj(), model);
    EXPECT_EQ(hand->LocalPosition(), Vector3(1, 0, 0));
    EXPECT_EQ(hand->LocalScale(), Vector3(1));
    // The lantern is not part of the model and has to be let go, or the next wearer would carry
    // it.
    EXPECT_FALSE(lantern->GetTransform().IsBelow(model->GetTransform()));
    EXPECT_TRUE(second->animator()->IsEnabled() && hair->IsEnabled());
    EXPECT_TRUE(model->GetTransform().Find("weapon")->GetObject().IsActive());
}

TEST_F(DressingTest, WhatIsHungUpWaitsForTheModel) {
    // Without an animation, which would move the bones.
    const auto clothes = m_world.Dressed("robe");
    const auto wolf = m_world.Wolf();
    clothes->m_ActorAnimationList.clear();
    wolf->m_ActorAnimationList.clear();
    const Ref<CharacterInstance> rider = Actors().GetCharacterInstance(clothes);
    const Ref<CharacterInstance> mount = Actors().GetSimpleCharacterInstance(wolf, engine::AnimatorCulling::Always);
    const Ref<Object> flag = Object::Create("flag");
    // Neither has a model yet, so the call returns false, but the request is kept. The last
    // argument names the rider's own bone that is to lie on the mount's hand.
    EXPECT_FALSE(mount->AttachActorInstance(rider, "Hand", {"Bip001 Pelvis"}));
    EXPECT_FALSE(rider->AttachObjcetByBoneIndex(flag->GetTransform(), EBoneType::RightWeapon, {0, 1, 0}));
    // Without its bone the flag has no place to be, so it stays out of sight until the model is
    // there.
    EXPECT_FALSE(flag->IsActiveInScene());
    m_world.Load();
    EXPECT_TRUE(flag->IsActiveInScene() && flag->GetTransform().IsBelow(mount->GetTransform()));
    // The rider's hip lies on the mount's hand, and the flag above the rider's.
    const Vector3 seat = mount->GetBoneByName("Hand")->Position();
    EXPECT_TRUE(engine::AreEqual(rider->GetBoneByName("Bip001 Pelvis")->Position(), seat));
    // The rider's hand lies 1 along x from his hip, and the flag was asked for 1 above the hand.
    // Together that is (1, 1, 0) from the seat.
    EXPECT_TRUE(engine::AreEqual(flag->GetTransform().Position(), seat + Vector3(1, 1, 0)));

    EXPECT_TRUE(mount->IsInstanceAttach(rider));
    EXPECT_TRUE(mount->UnattachInstance(rider));
    // To bring his hip to the hand, the rider's model was shifted within its actor. Letting go
    // must take that shift back.
    EXPECT_EQ(rider->actorObj()->GetTransform().LocalPosition(), Vector3(0));
    mount->AttachActorInstance(rider, "Hand");
    // What still hangs on a removed actor goes with it: after one frame both references are empty.
    Actors().RemoveActorInstance(mount);
    m_world.Frame();
    EXPECT_FALSE(mount || rider);
}

TEST_F(DressingTest, APartWithABoneOfItsOwnHangsByIt) {
    // The part names "Hook" as its Default bone, and the hook is both moved and turned within it.
    // The part has to be shifted and turned the other way so that the hook, and not its root,
    // meets the bone of the body.
    m_world.Write("prefab/character/mesh/wings.bundle",
                  {{"wings.object", R"({"components":[{"type":"engine.MeshRenderer"},{"type":"Ombrin.CharacterBoneInfo",
                      "fields":{"bones":[{"type":"Default","bone":"Hook"}]}}],
                      "children":[{"name":"Hook","position":[0,3,1],"rotation":[0,90,0]}]})"}});
    m_world.Start();
    const auto clothes = m_world.Dressed("wings");
    clothes->m_ActorAnimationList.clear();
    const Ref<CharacterInstance> angel = Actors().GetCharacterInstance(clothes);
    // Away from the origin, so that local and world positions differ and mixing them up would
    // show.
    angel->GetTransform().SetPosition({5, 0, 5});
    m_world.Load();
    const Ref<Transform> pelvis = angel->GetBoneByName("Bip001 Pelvis"), hook = angel->GetBoneByName("Hook");
    EXPECT_TRUE(hook->IsBelow(*pelvis));
    EXPECT_TRUE(engine::AreEqual(hook->Position(), pelvis->Position()));
    EXPECT_NEAR(engine::AngleBetween(hook->Rotation(), pelvis->Rotation()), 0, 0.1);
}

TEST_F(DressingTest, ABodyCanStandOnAnyOfItsBones) {
    const auto clothes = m_world.Dressed("robe");
    clothes->m_ActorAnimationList.clear();
    const Ref<CharacterInstance> actor = Actors().GetCharacterInstance(clothes);
    actor->GetTransform().SetPosition({5, 0, 5});
    // False because there is no model yet; the wish is kept and carried out when it loads. A later
    // call with another bone replaces it, and the new clothes below follow that latest one.
    EXPECT_FALSE(actor->SelfOffsetByBoneName("Hand"));
    m_world.Load();
    EXPECT_TRUE(engine::AreEqual(actor->GetBoneByName("Hand")->Position(), {5, 0, 5}));
    EXPECT_TRUE(actor->SelfOffsetByBoneName("Bip001 Pelvis"));
    EXPECT_TRUE(engine::AreEqual(actor->GetBoneByName("Bip001 Pelvis")->Position(), {5, 0, 5}));

    // In other clothes, too; and what came to his feet while he changed goes with him.
    const auto others = m_world.Dressed("coat");
    others->m_ActorAnimationList.clear();
    actor->ChangeActorRes(others);
    const Ref<Object> glow = Object::Create("glow");
    // The old model is still worn, so the glow is attached to it at once. It must move over when
    // the new model comes, or it would vanish with the old one.
    EXPECT_TRUE(actor->AttachObjcetByBoneIndex(glow->GetTransform(), EBoneType::Default, Vector3(0)));
    m_world.Load();
    EXPECT_TRUE(engine::AreEqual(actor->GetBoneByName("Bip001 Pelvis")->Position(), {5, 0, 5}));
    EXPECT_TRUE(glow->GetTransform().IsBelow(actor->GetTransform()));
}

TEST_F(DressingTest, ABodyStopsAtWhatIsSolid) {
    const Ref<Object> wall = Object::Create("wall");
    wall->GetTransform().SetPosition({0, 1, 3});
    const Ref<engine::BoxCollider> box = wall->AddComponent<engine::BoxCollider>();
    box->SetSize({10, 10, 1});
    const Ref<CharacterInstance> actor = Show("robe");
    actor->SetControllerBound({0, 1, 0}, 0.5f, 2, 0.05f);
    Vector3 reached(0);
    // The wall is 1 thick around z = 3, so its face is at 2.5. With a radius of 0.5 the body stops
    // at about 2. No model is needed for this, as the actor itself is moved.
    EXPECT_TRUE(actor->ControllerMoveTo({0, 0, 8}, reached).sides);
    EXPECT_NEAR(reached.z, 2, 0.1);
    EXPECT_EQ(actor->GetTransform().Position(), reached);
    // What only notices who comes does not stop anybody.
    const Ref<CharacterInstance> gate = Show("coat");
    // This box only reports who enters. The way to -8 leads straight through it at -3, and the
    // move neither stops nor reports a hit.
    gate->SetBoxCollider({0, 1, 0}, {10, 10, 1});
    gate->GetTransform().SetPosition({0, 0, -3});
    EXPECT_FALSE(actor->ControllerMoveTo({0, 0, -8}, reached));
    EXPECT_NEAR(reached.z, -8, 0.1);
    actor->DisableControllerBound();
    // The wall still stands between -8 and 8, but without the bound no hit is reported.
    EXPECT_FALSE(actor->ControllerMoveTo({0, 0, 8}, reached));
}

TEST_F(DressingTest, WhatIsLoadedAheadStaysForItsTime) {
    using enum Resource::EActorResPreloadType;
    ActorResManager& meshes = ActorMeshResManager::GetInstance();
    const auto isOpen = [this](const char* name) {
        return m_world.IsOpen(std::string("prefab/character/mesh/") + name + ".bundle");
    };
    // Nobody wears either mesh, so only the preload keeps the bundles open. The two kinds differ
    // in whether they survive the clearing below.
    for (const auto& [mesh, type] : {std::pair("robe", EActorResPreload_Normal), {"coat", EActorResPreload_Always}})
        meshes.PreloadRes(mesh, Resource::EActorType::EActor_Character, type, Resource::EAssetType::EAsset_Actor);
    m_world.Load();
    EXPECT_TRUE(isOpen("robe") && isOpen("coat"));
    Actors().ClearAllUselessRes(true);
    // The check comes after another load, which gives the closing time to finish.
    m_world.Load();
    EXPECT_FALSE(isOpen("robe"));
    EXPECT_TRUE(isOpen("coat"));
    // Takes away the lasting mark. The bundle is closed by the next clearing.
    meshes.RemovePreloadRes("coat");
    Actors().ClearAllUselessRes(true);
    m_world.Load();
    EXPECT_FALSE(isOpen("coat"));
}

TEST_F(DressingTest, ModelsComeOneAtATimeAndDressedOnesFirst) {
    const Ref<CharacterInstance> wolf =
        Actors().GetSimpleCharacterInstance(m_world.Wolf(), engine::AnimatorCulling::Always);
    const Ref<CharacterInstance> first = Show("robe"), second = Show("coat");
    // Gives the files time to load, so that what follows depends on the assembling alone.
    for (int i = 0; i < 20; ++i)
        m_world.Step();
    std::string order;
    for (int i = 0; i < 3; ++i) {
        // The reading lies between the two parts of each 0.06 seconds: there is no model after
        // 0.04, one after 0.10 and two after 0.16.
        Resource::ActorAssembleManager::GetInstance().DoUpdate(0.04f);
        // One digit for each actor: units for the wolf, tens for the robe, hundreds for the coat.
        // "100" thus means that the coat came first, though it was asked for last.
        order += std::to_string(!!wolf->actorObj() + !!first->actorObj() * 10 + !!second->actorObj() * 100) + " ";
        Resource::ActorAssembleManager::GetInstance().DoUpdate(0.02f);
    }
    EXPECT_EQ(order, "0 100 110 ");
    // The wolf was asked for before the others and is still built last, in the final 0.02 seconds.
    EXPECT_TRUE(wolf->actorObj());
}

}
