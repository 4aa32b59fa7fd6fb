#pragma once

#include "client/ui/framework/binding/WidgetKinds.h"

namespace Ombrin {

// The widgets of a panel, each by its kind and an id: its place among those of its kind. An id stays good while the
// panel lives.
class WidgetRegistry {
public:
    // The same id for the same widget; -1 where its kind refuses an absent one.
    template <class T>
    int Add(const engine::Ref<T>& widget) {
        return Add(WidgetCode<T>, widget);
    }
    int Add(int code, const engine::Ref<engine::Mortal>& widget);

    // None for an id that nobody was given, and once the widget is gone.
    template <class T>
    engine::Ref<T> Get(int id) const {
        return Get(WidgetCode<T>, id).template As<T>();
    }
    engine::Ref<engine::Mortal> Get(int code, int id) const;

    // What belongs to the script that is ending.
    void PanelClear();

private:
    struct List {
        int code;
        std::vector<engine::Ref<engine::Mortal>> widgets;
        std::unordered_map<std::uint64_t, int> ids;
    };

    // Most panels have widgets of few kinds.
    std::vector<List> m_lists;
};

}
