/*
 * Tests two ways of drawing shadows. SimpleShadow asks SimpleShadowMgr for a flat spot on each
 * update, and the manager gathers the spots of a frame in one mesh, which the tests measure.
 * ShadowRender sits on a camera and counts the renderers that throw a shadow for the figure it was
 * opened with. In both cases a request or a change of the figure shows up after m_world has run a
 * frame.
 */
#include <gtest/gtest.h>

#include "client/characters/shadows/ShadowRender.h"
#include "client/characters/shadows/SimpleShadow.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/resources/typed/ResourceTypes.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/characters/FigureWorld.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

class ShadowsTest : public testing::Test {
protected:
    static constexpr const char* Keyword = "USE_SHADOW_EFFECT";
    // Each call makes a camera of its own, so a test can have several renderers at once. The
    // layers start out as all of them, which leaves it to later calls to narrow them.
    Ref<ShadowRender> MakeRenderer() {
        const Ref<Object> camera = Object::Create("camera");
        camera->AddComponent<engine::Camera>();
        const Ref<ShadowRender> shadow = camera->AddComponent<ShadowRender>();
        shadow->shadowLayers = engine::LayerMask::All();
        return shadow;
    }
    // What has no material throws no shadow.
    static void Paint(const Ref<Common::CharacterInstance>& figure) {
        for (const auto& part : figure->GetObject().GetComponentsInChildren<engine::Renderer>())
            part->SetMainMaterial(engine::MakeAsset<engine::Material>());
    }
    // Of the spots that are drawn: how many, and how large the first one is.
    static std::pair<std::size_t, float> Spots() {
        // Each spot is a square of four corners in the mesh of the manager's first child. Corners
        // 0 and 2 lie across from each other, so half their distance in x is the radius: -0.4 and
        // 0.4 give 0.4. With no spots there is no corner to read, hence the 0.
        const Ref<engine::Mesh> mesh = SimpleShadowMgr::GetInstance()
                                           .GetTransform()
                                           .Child(0)
                                           .GetObject()
                                           .GetComponent<engine::MeshRenderer>()
                                           ->GetMesh();
        const auto& corners = mesh->Positions();
        return {corners.size() / 4, corners.empty() ? 0 : (corners[2].x - corners[0].x) / 2};
    }
    using Expected = std::pair<std::size_t, float>;

    FigureWorld m_world;
};

TEST_F(ShadowsTest, SpotsAreDrawnAsLongAsTheyAreAsked) {
    const Ref<Object> holder = Object::Create("holder");
    holder->GetTransform().SetLocalScale(Vector3(2));
    const Ref<Object> body = Object::Create("body", &holder->GetTransform());
    SimpleShadow shadow;
    shadow.Init(body->GetTransform());
    // Each OnUpdate() asks for one spot, and the frame after them builds the mesh.
    const auto spotsAfter = [&](int times) {
        for (int i = 0; i < times; ++i)
            shadow.OnUpdate();
        m_world.Frame();
        return Spots();
    };
    EXPECT_EQ(spotsAfter(1), Expected(1, 0.4f));
    // A request holds for one frame, so the spot is gone as soon as nobody repeats it.
    EXPECT_EQ(spotsAfter(0), Expected(0, 0));
    // More requests than MostShadows are cut off there, and the spots that remain keep their size.
    EXPECT_EQ(spotsAfter(5000), Expected(SimpleShadowMgr::MostShadows, 0.4f));

    SimpleShadowMgr& spots = SimpleShadowMgr::GetInstance();
    spots.AddDisableLayer(body->Layer());
    EXPECT_EQ(spotsAfter(1), Expected(0, 0));
    spots.RemoveAllDisableLayer();
    EXPECT_EQ(spotsAfter(1), Expected(1, 0.4f));
    // After Dispose() an update asks for nothing more.
    shadow.Dispose();
    EXPECT_EQ(spotsAfter(1), Expected(0, 0));
}

// The keyword is shared by all renderers. It has to outlast the first one that goes and be cleared
// with the last, whether that one is destroyed or merely disabled.
TEST_F(ShadowsTest, TheLastRendererSwitchesShadowsOff) {
    const Ref<ShadowRender> game = MakeRenderer(), panel = MakeRenderer();
    m_world.Frame();
    EXPECT_TRUE(engine::Graphics::HasKeyword(Keyword));
    panel->GetObject().DestroyNow();
    EXPECT_TRUE(engine::Graphics::HasKeyword(Keyword));
    game->SetEnabled(false);
    EXPECT_FALSE(engine::Graphics::HasKeyword(Keyword));
}

TEST_F(ShadowsTest, OnlyTheFigureItselfThrowsOne) {
    const auto hero = Common::ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"));
    m_world.Load();
    Paint(hero);
    const Ref<ShadowRender> shadow = MakeRenderer();
    shadow->OpenShadow(hero->GetTransform());
    m_world.Frame();
    EXPECT_EQ(shadow->CasterCount(), 2u) << "robe and sword";

    hero->ChangeActorRes(m_world.Dressed("coat"));
    m_world.Load();
    // The new model comes with new renderers, so they need materials again, and
    // updateShdowRenders() has to gather them after loading. The count stays at two because they
    // replace the old ones and are not added to them.
    Paint(hero);
    shadow->updateShdowRenders();
    m_world.Frame();
    EXPECT_EQ(shadow->CasterCount(), 2u);
    // Switching off empties the casters at once; switching on takes a frame to collect them.
    shadow->SetRenderingActive(false);
    EXPECT_EQ(shadow->CasterCount(), 0u);
    shadow->SetRenderingActive(true);
    m_world.Frame();
    EXPECT_EQ(shadow->CasterCount(), 2u);
    shadow->setShadowQuality(ShadowRender::ShadowQuality::Low);
    EXPECT_EQ(shadow->MapSize(), 256);
}

TEST_F(ShadowsTest, APanelShowsTheShadowOfItsOwnFigure) {
    const auto hero = Common::ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"));
    m_world.Load();
    Paint(hero);
    const Ref<ShadowRender> shadow = MakeRenderer();
    // This has to come after MakeRenderer(), which opens all layers. From here on a figure outside
    // the panel's layer has no casters, although OpenShadow() was given its transform.
    shadow->setUIShadowQuality();
    shadow->OpenShadow(hero->GetTransform());
    m_world.Frame();
    EXPECT_EQ(shadow->MapSize(), 256);
    EXPECT_EQ(shadow->CasterCount(), 0u);
    // The renderers sit on children of the figure, so the layer is set for the whole tree.
    hero->GetObject().SetLayerOfTree(LayerUtils::UserLayer);
    m_world.Frame();
    EXPECT_EQ(shadow->CasterCount(), 2u);
}

}
