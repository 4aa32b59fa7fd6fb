/*
 * Records drawings as functions that Play runs on a painter in the order of recording. Arguments
 * are captured by value, and whether a renderer still works is asked anew at each playing.
 */
#include "engine/render/CommandList.h"

#include "engine/render/Painter.h"

namespace engine {

void CommandList::SetTarget(Ref<RenderTexture> target) {
    // Also kept outside the command, so that Play can test all targets before the first command
    // runs.
    m_targets.push_back(target);
    m_commands.emplace_back([target](Painter& painter) { painter.SetTarget(*target); });
}

void CommandList::SetViewport(Rect viewport) {
    m_commands.emplace_back([viewport](Painter& painter) { painter.SetViewport(viewport); });
}

void CommandList::ClearTarget(std::optional<Colour> colour, bool clearsDepth) {
    m_commands.emplace_back([=](Painter& painter) { painter.Clear(colour, clearsDepth); });
}

void CommandList::SetMatrices(const Matrix4& view, const Matrix4& projection) {
    m_commands.emplace_back([=](Painter& painter) { painter.SetMatrices(view, projection); });
}

void CommandList::Draw(Ref<Renderer> renderer, Ref<Material> material) {
    m_commands.emplace_back([=](Painter& painter) {
        if (!renderer || !renderer->IsWorking() || !material)
            return;
        DrawList list;
        list.Begin(renderer->Group());
        renderer->Draw(list, nullptr);
        for (const DrawList::Item& item : list.Items())
            painter.Draw(list, item, material.Get());
    });
}

void CommandList::Play(Painter& painter) const {
    // A target missing halfway would be dereferenced as null, after part of the list was already
    // drawn.
    if (!std::ranges::all_of(m_targets, [](const auto& target) { return target != nullptr; }))
        return;
    for (const auto& command : m_commands)
        command(painter);
}

}
