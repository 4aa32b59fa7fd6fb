#pragma once

#include <limits>

#include "client/resources/loading/LoadingTask.h"

namespace Ombrin::Common::Resource {

// What is loaded once and used by many, by name: the package, what came out of it, how many use it, and the objects
// that came back and wait for the next who wants one.
class TemplateCache {
public:
    struct Entry {
        LoadingTaskPtr task;
        // Absent while it loads, and when the package has nothing that serves.
        engine::Ref<engine::Asset> original;
        bool isLoaded = false;
        int users = 0;
        // Nobody uses it any more: a sweep may take it.
        bool isUseless = false;
        std::vector<engine::Ref<engine::Object>> parked;
    };
    // How much of a useless entry goes.
    enum class Sweep { Nothing, Parked, Everything };

    explicit TemplateCache(std::size_t mostParked) : m_mostParked(mostParked) {}

    Entry& operator[](const std::string& key) { return m_entries[key]; }
    // None for a name that nobody asked for.
    const Entry* Find(const std::string& key) const;

    void AddUser(const std::string& key);
    void RemoveUser(const std::string& key);
    // Takes effect when nobody uses it.
    void MarkUseless(const std::string& key);

    // One that came back, or else a copy; both are switched off. Absent when there is no original.
    engine::Ref<engine::Object> Take(const std::string& key);
    // Keeps it below `root`, switched off. When enough of its kind wait already it is destroyed.
    void Park(const std::string& key, const engine::Ref<engine::Object>& object, engine::Transform& root);
    void SetMostParked(std::size_t count) { m_mostParked = count; }

    void Clean(const std::function<Sweep(const std::string& key)>& judge);

private:
    std::size_t m_mostParked;
    std::map<std::string, Entry> m_entries;
};

}
