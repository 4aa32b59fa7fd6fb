/*
 * Parses fight reports into a queue of steps and plays the whole queue at the next update. While
 * parsing, each step is joined to the skill context of its place in the report; the contexts are
 * local and end with the parsing, so a step must copy what it needs in Join.
 */
#include "client/entities/combat/ZhanbaoManager.h"

namespace Ombrin {

using namespace PBProto;
using Zhanbao::Context;

namespace {

void Add(const PBFightAction& entry, Context* context, ZhanbaoManager::Actions& actions) {
    std::unique_ptr<Zhanbao::Action> action = Zhanbao::MakeAction(entry);
    if (!action)
        return;
    action->Join(context);
    actions.push_back(std::move(action));
}

}

void ZhanbaoManager::ParseReportEx(const PBFightReport& report, Actions& actions) {
    std::optional<Context> context;
    for (const PBFightAction& entry : report.fight_action()) {
        // Steps before the first ApplySkill get no context, and later ApplySkill entries are
        // ignored.
        if (entry.action_type() != EFightAction_ApplySkill)
            Add(entry, context ? &*context : nullptr, actions);
        else if (!context)
            context = Context{entry.actor_id(), Zhanbao::Parameters(entry).Int(0)};
    }
}

void ZhanbaoManager::ParseReport(const PBFightReport& report, Actions& actions) {
    std::vector<Context> contexts;
    // How many there are up to the present one; 0 for none.
    std::size_t present = 0;
    const auto begin = [&] {
        contexts.emplace_back();
        present = contexts.size();
    };
    for (const PBFightAction& entry : report.fight_action()) {
        switch (entry.action_type()) {
        case EFightAction_CastSkillEnd:
            // Subtracts 1 only if a context is open, as the unsigned count would wrap below 0.
            present -= present > 0;
            break;
        case EFightAction_ApplySkill:
            if (present == 0 || contexts[present - 1].entity_id != entry.actor_id())
                begin();
            break;
        case EFightAction_CastSkillBegin:
        case EFightAction_BuffDotSkill:
            begin();
            break;
        default:
            break;
        }
        Add(entry, present > 0 ? &contexts[present - 1] : nullptr, actions);
    }
}

void ZhanbaoManager::DoUpdate(float /*frameTime*/) {
    while (!m_zhanbaoList.empty()) {
        // Taken off the list before it is played, so that Play may append further steps; those are
        // played in this same loop.
        const std::unique_ptr<Zhanbao::Action> action = std::move(m_zhanbaoList.front());
        m_zhanbaoList.pop_front();
        action->Play();
    }
}

}
