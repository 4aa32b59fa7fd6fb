#pragma once

#include "engine/life/Ref.h"

namespace engine {

// Data that scenes share: textures, clips, templates, tables. A kept asset lives as long as a `Ref` to it is held.
class Asset : public Mortal {
public:
    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    std::string Describe() const override { return Mortal::Describe() + " \"" + m_name + "\""; }

private:
    std::string m_name;
};

// The assets that belong to no open package: what the program makes, and what stays when its package closes.
class KeptAssets {
public:
    static void Keep(std::unique_ptr<Asset> asset);
    // At once, for one that is kept here: every `Ref` to it reads absent.
    static void Destroy(const Ref<Asset>& asset);
    // Frees those that nobody refers to, and what only they referred to. How many went.
    static std::size_t Sweep();
    static std::size_t Count();
};

template <class T, class... Args>
Ref<T> MakeAsset(Args&&... args) {
    auto made = std::make_unique<T>(std::forward<Args>(args)...);
    const Ref<T> asset = made.get();
    KeptAssets::Keep(std::move(made));
    return asset;
}

}
