#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/object/BoundCall.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Shows only the first characters of the text on its object. Marks do not count.
class LimitVisibleCharacters : public engine::MeshEffect {
public:
    int VisibleCharacterCount() const { return m_VisibleCharacterCount; }
    void SetVisibleCharacterCount(int count);

    void ModifyMesh(engine::VertexList& mesh) override;
    static void Fields(engine::FieldList& fields);

private:
    int m_VisibleCharacterCount = 0;
};

// Writes the text on its object letter by letter, each time when it is enabled.
class Typewriter : public engine::Component {
public:
    // Seconds for a character; without any all are there at once.
    float delayBetweenSymbols = 0.1f;
    // One of them for each new character.
    std::vector<engine::Ref<engine::AudioClip>> typeSoundEffects;
    engine::Ref<engine::AudioSource> audioSourceForTypeEffect;
    engine::Event<> finished;
    std::vector<engine::BoundCall> onFinished;

    void Enabled() override;
    void Disabled() override { m_isTyping = false; }
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void Finish();
    void PlaySound() const;

    engine::Ref<LimitVisibleCharacters> _limitVisibleCharactersComponent;
    engine::Ref<engine::Text> _textComponent;
    bool m_isTyping = false;
    // Begins in the frame after the one in which it was enabled.
    std::int64_t m_firstFrame = 0;
    float _timer = 0;
};

}
