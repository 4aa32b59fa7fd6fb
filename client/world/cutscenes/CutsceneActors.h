#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/shadows/SimpleShadow.h"
#include "engine/audio/AudioSource.h"

namespace Ombrin::Common {

// A place in a cutscene for somebody. The model comes when the cutscene is loaded, and leaves with it. One that can't
// be had counts as loaded: the cutscene goes on without it.
class CutsceneActor : public engine::Component {
protected:
    using Model = engine::Ref<CharacterInstance>;

public:
    bool isLoaded() const;
    // The way over takes so many milliseconds. A place without a model may have an animator of its own: with several on
    // one object, each is a layer that moves it after those before.
    virtual void PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart, int layer);
    void StopAnimation();
    // False when there is nothing to show.
    virtual bool CreateActorObj() = 0;
    // Somebody else takes this place; `style` and `occu` are the classes of player and weapon. False when it is
    // refused.
    virtual bool ReplaceActorObj(const Model& /*character*/, int /*style*/, int /*occu*/) { return true; }
    void OnUpdate() const;
    void Clear();

    void Destroyed() override;
    static void Fields(engine::FieldList& fields);

protected:
    // What its clips are found by.
    const std::string& AnimatorName() const {
        return m_actorAnimatorName.empty() ? m_actorResName : m_actorAnimatorName;
    }
    std::vector<engine::Ref<engine::Animator>> Layers() const;
    bool Take(const Model& character);
    bool TakeWithShadow(const Model& character);

    std::string m_actorResName;
    Model m_characterInstance;

private:
    std::string m_actorAnimatorName;
    bool m_showShadow = true;
    engine::Ref<engine::Animator> m_animator;
    std::optional<SimpleShadow> m_projectorShadow;
    bool m_loadResFail = false;
};

// A figure that comes as a whole.
class CutsceneNpc : public CutsceneActor {
public:
    bool CreateActorObj() override;
};

// A player: the one who watches, somebody whom the server names, or a figure that the author has dressed. A real player
// has his own clips and his own voice.
class CutscenePlayer : public CutsceneActor {
public:
    bool IsShowWeapon() const { return m_isShowWeapon; }

    void PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart, int layer) override;
    bool CreateActorObj() override;
    bool ReplaceActorObj(const Model& character, int style, int occu) override;
    void PlayVoice(const std::string& voiceTypeName, const engine::Ref<engine::AudioSource>& audioSource) const;
    static void Fields(engine::FieldList& fields);

private:
    Model Build();

    bool m_isReplaceUser = false;
    bool m_isShowWeapon = false;
    std::string m_actorMeshName, m_weaponMeshName;
    // 0 for an author's figure.
    int m_style = 0, m_weaponOccu = 0;
};

// All of them, and those whose places others may take, by their numbers.
class CutsceneActorGroup : public engine::Component {
public:
    bool isLoaded() const;
    void CreateAllActors() const;
    void ClearAllActors() const;
    void OnUpdate() const;

    int GetReplaceCount() const { return static_cast<int>(m_replacePlayers.size()); }
    bool IsShowWeapon(int index) const;
    bool ReplaceActor(int index, const engine::Ref<CharacterInstance>& character, int style, int occu) const;
    static void Fields(engine::FieldList& fields);

private:
    std::vector<engine::Ref<CutsceneActor>> Actors() const;
    engine::Ref<CutscenePlayer> Replaceable(int index) const;

    std::vector<engine::Ref<CutsceneActor>> m_cutscenePlayers, m_cutsceneNpcs;
    std::vector<engine::Ref<CutscenePlayer>> m_replacePlayers;
};

}
