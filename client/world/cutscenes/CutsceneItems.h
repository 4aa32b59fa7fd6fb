#pragma once

#include "client/world/cutscenes/CutsceneActors.h"
#include "engine/render/Environment.h"
#include "engine/timeline/TimelineItem.h"

// What only this game's cutscenes do at their time.
namespace Ombrin {

class PlaySceneBgMusic final : public engine::TimelineEvent {
public:
    void Fire() override;
    static void Fields(engine::FieldList& fields);

private:
    int music_id = 0;
};

class StopSceneBgMusic final : public engine::TimelineEvent {
public:
    void Fire() override;
};

// The cutscene waits while the scripts show a text of this id. Whoever skips it is spared that.
class TalkEvent : public engine::TimelineEvent {
public:
    TalkEvent() { firesWhenPassed = false; }
    static void Fields(engine::FieldList& fields);

protected:
    int m_id = 0;
};
class PlayAsideEvent final : public TalkEvent {
public:
    void Fire() override;
};
class PlayDialogeEvent final : public TalkEvent {
public:
    void Fire() override;
};

// Shows a caption meanwhile.
class PlayCaptionAction final : public engine::TimelineAction {
public:
    void Begin() override { Show(true); }
    void End() override { Show(false); }
    void BeginReversed() override { Show(false); }
    static void Fields(engine::FieldList& fields);

private:
    void Show(bool isShown) const;

    int m_captionID = 0;
};

// Has the scripts open or close a panel.
class ShowPanelAction final : public engine::TimelineAction {
public:
    void Begin() override;
    static void Fields(engine::FieldList& fields);

private:
    std::string m_panelName;
    bool m_active = true;
    int m_param = 0;
};

// Is there for a while, from whichever side the timeline comes.
class PassingAction : public engine::TimelineAction {
public:
    void BeginReversed() final { End(); }
    void EndReversed() final { Begin(); }
    void Stopped() final { End(); }
};

class PlayVideoAction final : public PassingAction {
public:
    void Begin() override;
    void End() override;
    static void Fields(engine::FieldList& fields);

private:
    // The player can skip it.
    bool m_useUI = false;
    std::string m_url;
};

// Other fog than the scene's meanwhile.
class ModifyFogAction final : public PassingAction {
public:
    void Begin() override;
    void End() override;
    static void Fields(engine::FieldList& fields);

private:
    // Those that change it now, in the order in which they began.
    static inline std::vector<engine::Ref<ModifyFogAction>> s_changes;

    engine::Fog m_fog, m_before;
};

class PlayActorAnimatorAction final : public engine::TimelineAction {
public:
    void Begin() override;
    void End() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<Common::CutsceneActor> m_cutsceneActor;
    // Of the animators of a place without a model.
    int m_Layer = 0;
    std::string m_animName = "stand";
    // In milliseconds.
    float m_crossFadeTime = 0;
    float m_speed = 1;
    bool m_restart = true;
};

// A player speaks with the voice of his class, again and again until this ends.
class PlayVoiceAction final : public engine::TimelineAction {
public:
    void Begin() override;
    void At(float seconds) override;
    void Paused() override;
    void Resumed() override;
    void End() override;
    void Stopped() override { End(); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::AudioSource> m_audioSource;
    engine::Ref<Common::CutscenePlayer> m_cutsceneActor;
    std::string m_voiceName;
    bool wasPlaying = false;
};

}
