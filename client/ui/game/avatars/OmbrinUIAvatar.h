#pragma once

#include "client/ui/game/avatars/Avatar.h"
#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Shows one figure in a panel, in the picture of its child "RenderTexture": a player, a creature, or what belongs to a
// player. A new one takes the place of the one before. It can have a mount under it, wings, and a magic weapon beside
// it.
//
// Ids are those of the configuration. Without its record nothing is shown. `loaded` is called once the figure is there.
class OmbrinUIAvatar : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    using OnLoadActorComplete = engine::Delegate<void()>;
    // Which size of the settings its picture has: its own, or that of one among many.
    enum class EAvatarRenderType { UseRenderTexture, UseMultiRenderTex };

    // The player himself; or as he would be with these, seen as the avatar record says, 0 for that of his occupation.
    void ShowAvatarByUser(const OnLoadActorComplete& loaded = {});
    void ShowFashionAvatar(std::int32_t shenbing_id, std::int32_t weapon_id, std::int32_t dress_id,
                           std::int32_t avatar_id);
    void ShowUserAvatarWithWeaponId(std::int32_t weaponId);
    // Any player.
    void ShowPlayerAvatar(std::int32_t weapon_id, std::int32_t dress_id, std::int32_t shenbingId, std::int32_t occ);
    void ShowPlayerAvatarEx(std::int32_t occ, std::int32_t shenbing_id, std::int32_t fashion_id, std::int32_t wing_id,
                            const OnLoadActorComplete& loaded = {});
    void ShowPlayerMountAvatar(std::int32_t occ, std::int32_t shenbing_id, std::int32_t fashion_id,
                               std::int32_t mount_id, const OnLoadActorComplete& loaded = {});
    // In the hands of somebody whom it suits. It is seen as what was there before: SetAvatarProperty follows.
    void ShowShenbingAvatarEx(std::int32_t sheetID, std::int32_t occu, const OnLoadActorComplete& loaded = {});

    void ShowAvatarByNpcID(std::int32_t sheetID, bool attachFx, const OnLoadActorComplete& loaded = {});
    void ShowAvatarByNpcID(std::int32_t sheetID, std::int32_t afx);
    // Nothing changes when it is there already.
    void ShowAvatarByMountID(std::int32_t sheetID);
    // It moves as its record says.
    void ShowMountAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});
    void ShowWingAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});
    void ShowFabaoAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});
    void ShowPetAvatarEx(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});

    // Beside what is shown.
    void AddWingAvatar(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});
    void AddFabaoAvatar(std::int32_t sheetID, const OnLoadActorComplete& loaded = {});
    void RemoveExtraInstance();
    // Effects that hang on it, with their sounds.
    void AddAfxID(std::int32_t afxID);

    // How it is seen.
    void SetAvatarProperty(std::int32_t avatarID);
    // "Perspective" or "Orthographic", for what follows.
    void SetCameraType(const std::string& cameraTypeStr);

    const ModelPlace::Figure& actorInstance() const { return m_model.Get(); }
    const ModelPlace::Figure& Wings() const { return m_wings.Get(); }
    const ModelPlace::Figure& Mount() const { return m_mount.Get(); }
    const ModelPlace::Figure& MagicWeapon() const { return m_fabao.Get(); }
    const Common::Avatar& mainAvatar() const { return m_avatar; }

    // Whether fingers turn it; they can where content has allowed it from the start.
    void SetRotate(bool value) { m_CanRotate = value; }
    // Turns to the front, and so many degrees aside, in so many seconds.
    void SetAvatarRotate(float angle, float time);

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void Destroyed() override { RemoveAll(); }
    static void Fields(engine::FieldList& fields);

private:
    struct Turn {
        double start;
        float length;
        engine::Vector3 from, to;
    };
    // What is seen: the figure, or the mount that carries it.
    const ModelPlace::Figure& Front() const { return m_mount.Get() ? m_mount.Get() : m_model.Get(); }
    int Layer() const;
    PanelFigure Dressed(std::int32_t occ, std::int32_t godWeapon, const Common::Fashions& fashions) const;
    template <class Sheet>
    std::optional<PanelFigure> Companion(std::int32_t id) const;
    template <class Sheet>
    void ShowCompanion(std::int32_t id, const OnLoadActorComplete& loaded);
    void ShowUserWith(std::int32_t godWeapon, const Common::Fashions& fashions, std::int32_t avatarId);
    void Show(const PanelFigure& figure, std::int32_t id, const OnLoadActorComplete& loaded = {});
    void SeatOnMount(std::int32_t mountId, const OnLoadActorComplete& loaded);
    void PlaceMagicWeapon() const;
    // Its whole tree is on the layer of the camera, and it is turned as before.
    void WhenLoaded(const ModelPlace::Figure& figure, const OnLoadActorComplete& loaded);
    void Stand();
    void Decorate(const PanelFigure& figure) const;
    void OnDrag(engine::Object& image, engine::Vector2 delta);
    void RemoveEntity();
    void RemoveAll();

    Common::ECameraType m_CameraType = Common::ECameraType::Orthographic;
    Common::ERenderTargetType m_RenderTargetType = Common::ERenderTargetType::EFullRenderTarget;
    EAvatarRenderType m_RenderAvatarType = EAvatarRenderType::UseRenderTexture;
    bool m_CanRotate = false;
    std::string m_Layer = "Avatar";

    int m_avatarIndex = -1;
    std::int32_t m_avatarId = 0;
    Common::Avatar m_avatar;
    Ref<engine::RawImage> m_image;
    engine::Vector3 m_imagePlace{0};

    ModelPlace m_model, m_mount, m_fabao, m_wings;
    // The mount that is shown by itself.
    std::optional<std::int32_t> m_shownMount;
    // How much higher the magic weapon floats.
    float m_mountFabaoHeight = 0;
    engine::Quaternion m_rotation = engine::NoRotation;
    std::optional<Turn> m_turn;
};

}
