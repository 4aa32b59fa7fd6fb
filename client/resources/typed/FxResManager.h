#pragma once

#include "client/resources/typed/SharedLoad.h"
#include "client/resources/typed/TemplateCache.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// The objects of effects: of each a template, and instances that were given back and wait for the next who wants one.
class FxResManager : public VessorSingleton<FxResManager> {
public:
    // The object is absent when the effect can't be had. True takes it; whoever does so gives it back with AddCache.
    using FxResComplete = engine::Delegate<bool(const std::string& key, const engine::Ref<engine::Object>&)>;

    // False from the moment when the application quits.
    static inline engine::Setting<bool> s_IsPlaying{true};

    // Calls back at once when there is one. Otherwise gives the task that waits for it, which may be stopped.
    engine::TaskHandle LoadRes(const std::string& key, const FxResComplete& callback);
    // Destroyed when there are enough of them already.
    void AddCache(const std::string& key, const engine::Ref<engine::Object>& obj);
    // Parks the component of an effect instance in its pool, one frame later.
    void AddFxInstanceToCache(const engine::Ref<engine::Component>& fxInstance);

    // Effects of which nobody has an instance, but for the preloaded ones.
    void ClearAllUselessRes();
    // Instances that are kept of each effect. Unlimited until it is set; 0 and less change nothing.
    int cacheFxMaxCnt() const { return m_cacheFxMaxCnt; }
    void set_cacheFxMaxCnt(int count);

    void Quitting() override { s_IsPlaying = false; }

protected:
    void OnInit() override;

private:
    engine::Task LoadResAsync(std::string key, FxResComplete callback);
    engine::Task PoolFxInstance(engine::Ref<engine::Component> fxInstance);
    engine::Ref<engine::Object> GetFxResObj(const std::string& key);
    const LoadingTaskPtr& GetLoadingTask(const std::string& key);
    void OnLoadResComplete(const FxResComplete& callback, const std::string& key,
                           const engine::Ref<engine::Object>& obj);

    int m_cacheFxMaxCnt = 10;
    TemplateCache m_cache{std::numeric_limits<std::size_t>::max()};
};

}
