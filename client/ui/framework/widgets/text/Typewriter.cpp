/*
 * Reveals a text by counting. The typewriter turns the time since it began into a number of
 * characters, and the mesh effect beside it cuts the mesh of the text down to that many, while the
 * text itself is not altered. A count of one past the length marks the end: the next frame takes
 * it back to the length and tells the listeners and the scripts.
 */
#include "client/ui/framework/widgets/text/Typewriter.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;
using engine::TextCharacter;

namespace {

// Whatever other effects did to the letters, each still has its two triangles. There may be several layers of them: an
// outline puts all lines below all letters.
void KeepFirst(engine::VertexList& mesh, std::size_t shown, std::size_t letters) {
    constexpr std::size_t Corners = 6;
    const std::vector<engine::UiVertex> all = mesh.Triangles();
    std::vector<engine::UiVertex> kept;
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Gives the letter within its layer. With 10 letters and 3 shown, vertices 0 to 17 stay,
        // and 60 to 77 of the next layer.
        if (i / Corners % letters < shown)
            kept.push_back(all[i]);
    }
    mesh.SetTriangles(kept);
}

}

void LimitVisibleCharacters::Fields(engine::FieldList& fields) {
    fields.Add("m_VisibleCharacterCount", &LimitVisibleCharacters::m_VisibleCharacterCount);
}

void LimitVisibleCharacters::SetVisibleCharacterCount(int count) {
    // The typewriter sets the count in each frame; only a real change costs a new mesh.
    if (std::exchange(m_VisibleCharacterCount, count) != count)
        MarkDirty();
}

void LimitVisibleCharacters::ModifyMesh(engine::VertexList& mesh) {
    const auto* const text = dynamic_cast<const engine::Text*>(GetGraphic());
    if (!text)
        return;
    int seen = 0;
    std::size_t quads = 0;
    for (const TextCharacter& character : text->Generator().Characters()) {
        if (character.isTag)
            continue;
        // Characters without a quad count as seen but add none. With a limit of 2 and a second
        // character that has no quad, the third one stops here with one quad kept. The least value
        // of 1 keeps KeepFirst from dividing by zero. A text that ends before the limit keeps its
        // whole mesh.
        if (seen++ >= m_VisibleCharacterCount)
            return KeepFirst(mesh, quads, std::max<std::size_t>(text->Generator().Quads().size(), 1));
        quads += character.quad >= 0;
    }
}

void Typewriter::Fields(engine::FieldList& fields) {
    fields.Add("delayBetweenSymbols", &Typewriter::delayBetweenSymbols);
    fields.Add("typeSoundEffects", &Typewriter::typeSoundEffects);
    fields.Add("audioSourceForTypeEffect", &Typewriter::audioSourceForTypeEffect);
    fields.Add("onFinished", &Typewriter::onFinished);
}

void Typewriter::Enabled() {
    if (!_limitVisibleCharactersComponent)
        _limitVisibleCharactersComponent = GetComponent<LimitVisibleCharacters>();
    if (!_textComponent)
        _textComponent = GetComponent<engine::Text>();
    m_isTyping = _limitVisibleCharactersComponent && _textComponent;
    m_firstFrame = Clock::Frame() + 1;
    _timer = 0;
    // Hides the text at once; otherwise it would stand there whole until typing begins.
    if (m_isTyping)
        _limitVisibleCharactersComponent->SetVisibleCharacterCount(0);
}

void Typewriter::EachFrame() {
    if (!m_isTyping || Clock::Frame() < m_firstFrame || !_textComponent || !_limitVisibleCharactersComponent)
        return;
    LimitVisibleCharacters& limit = *_limitVisibleCharactersComponent;
    const auto length = static_cast<int>(engine::CountCharacters(_textComponent->GetText()));
    if (limit.VisibleCharacterCount() > length) {
        limit.SetVisibleCharacterCount(length);
        return Finish();
    }
    _timer += Clock::FrameTime();
    const float past = static_cast<float>(length) + 1;
    // At 0.1 seconds for a character, a timer of 0.35 shows 3. Without a delay the count is past
    // the end at once.
    const float count = delayBetweenSymbols > 0 ? std::min(_timer / delayBetweenSymbols, past) : past;
    if (static_cast<int>(count) != limit.VisibleCharacterCount())
        PlaySound();
    limit.SetVisibleCharacterCount(static_cast<int>(count));
}

void Typewriter::PlaySound() const {
    if (!audioSourceForTypeEffect || typeSoundEffects.empty())
        return;
    if (const auto& clip = engine::Random::OneOf(typeSoundEffects))
        audioSourceForTypeEffect->PlayOnce(*clip);
}

void Typewriter::Finish() {
    // Cleared first, as a listener may start the typewriter again, and clearing it afterwards
    // would stop that new run.
    m_isTyping = false;
    engine::BoundCall::Tell(finished, onFinished);
    CallLuaMethodManager::CurContextPlayEnd();
}

}
