/*
 * Numbers the widgets of a panel: they are kept in lists by the list code of their kind, and an id
 * is the index in such a list. Widgets are appended and never taken out singly, which keeps the
 * ids good until PanelClear drops whole lists.
 */
#include "client/ui/framework/binding/WidgetRegistry.h"

namespace Ombrin {

using engine::Mortal;
using engine::Ref;

int WidgetRegistry::Add(int code, const Ref<Mortal>& widget) {
    const WidgetKind* const kind = WidgetKind::Of(code);
    if (!kind || (!widget && kind->refusesMissing))
        return -1;
    auto list = std::ranges::find(m_lists, kind->list, &List::code);
    if (list == m_lists.end())
        list = m_lists.insert(list, List{kind->list, {}, {}});
    // The size of the list is the next id, used only if the widget's number is new: with three
    // widgets in the list another one gets 3, and a known one its old id.
    const auto [entry, isNew] = list->ids.try_emplace(widget.Number(), static_cast<int>(list->widgets.size()));
    if (isNew)
        list->widgets.push_back(widget);
    return entry->second;
}

Ref<Mortal> WidgetRegistry::Get(int code, int id) const {
    const WidgetKind* const kind = WidgetKind::Of(code);
    if (!kind || id < 0)
        return {};
    for (const List& list : m_lists) {
        if (list.code == kind->list)
            return static_cast<std::size_t>(id) < list.widgets.size() ? list.widgets[static_cast<std::size_t>(id)]
                                                                      : Ref<Mortal>();
    }
    return {};
}

void WidgetRegistry::PanelClear() {
    // Of cannot give null here, as Add took the code of the list from a valid kind.
    std::erase_if(m_lists, [](const List& list) { return WidgetKind::Of(list.code)->isEmptied; });
}

}
