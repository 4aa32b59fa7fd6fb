/*
 * Keeps an entry for each name with its original, its count of users and its parked objects. Take
 * hands out a parked object or a new copy, Park brings one back, and Clean removes what the users'
 * count has marked as useless. Taking and parking do not change that count; callers do so with
 * AddUser and RemoveUser.
 */
#include "client/resources/typed/TemplateCache.h"

#include "client/core/utilities/LayerUtils.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Resource {

using engine::Object;
using engine::Ref;

const TemplateCache::Entry* TemplateCache::Find(const std::string& key) const {
    const auto found = m_entries.find(key);
    return found == m_entries.end() ? nullptr : &found->second;
}

void TemplateCache::AddUser(const std::string& key) {
    Entry& entry = m_entries[key];
    ++entry.users;
    entry.isUseless = false;
}

void TemplateCache::RemoveUser(const std::string& key) {
    Entry& entry = m_entries[key];
    // Held at 0, so one removal too many does not swallow the next user.
    entry.users = std::max(entry.users - 1, 0);
    MarkUseless(key);
}

void TemplateCache::MarkUseless(const std::string& key) {
    Entry& entry = m_entries[key];
    entry.isUseless = entry.users == 0;
}

Ref<Object> TemplateCache::Take(const std::string& key) {
    const auto found = m_entries.find(key);
    if (found == m_entries.end())
        return {};
    std::vector<Ref<Object>>& parked = found->second.parked;
    // The last one parked goes first; references that have become empty are dropped on the way.
    while (!parked.empty()) {
        const Ref<Object> last = std::move(parked.back());
        parked.pop_back();
        if (last)
            return last;
    }
    const auto original = found->second.original.As<engine::ObjectTemplate>();
    const Ref<Object> copy = original ? original->CopyInactive() : Ref<Object>();
    if (copy)
        copy->SetName(key);
    return copy;
}

void TemplateCache::Park(const std::string& key, const Ref<Object>& object, engine::Transform& root) {
    std::vector<Ref<Object>>& parked = m_entries[key].parked;
    std::erase(parked, nullptr);
    // Parked twice, the same object would be handed to two takers.
    if (Contains(parked, object))
        return;
    object->SetActive(false);
    // With a limit of 2 and two waiting, the third is destroyed. Empty references were erased
    // above and take no place.
    if (parked.size() >= m_mostParked) {
        object->Destroy();
        return;
    }
    object->SetName(key);
    object->GetTransform().SetParent(&root);
    object->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    object->SetLayer(std::max<int>(LayerUtils::DefaultLayer, 0));
    parked.push_back(object);
}

void TemplateCache::Clean(const std::function<Sweep(const std::string& key)>& judge) {
    for (auto at = m_entries.begin(); at != m_entries.end();) {
        Entry& entry = at->second;
        // The judge is asked about useless entries alone. Parked keeps the entry and its original,
        // so Take can still copy.
        const Sweep sweep = entry.isUseless ? judge(at->first) : Sweep::Nothing;
        if (sweep != Sweep::Nothing) {
            for (const Ref<Object>& object : std::exchange(entry.parked, {})) {
                if (object)
                    object->DestroyNow();
            }
        }
        if (sweep != Sweep::Everything) {
            ++at;
            continue;
        }
        at = m_entries.erase(at);
    }
}

}
