#pragma once

#include "engine/frame/Pending.h"

namespace engine {

class Asset;
class FieldList;

using AssetVisitor = std::function<void(const Asset&)>;

// Data that scenes share: textures, clips, templates, tables. A kept asset lives as long as a `Ref` to it is held.
class Asset : public Mortal {
public:
    static void Fields(FieldList&) {}

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    // How content refers to it, "prefab/fx/hit.bundle:hit.png"; empty for what was made at run time.
    const std::string& Address() const { return m_owners.address; }
    std::string Describe() const override { return Mortal::Describe() + " \"" + m_name + "\""; }

    // On the main thread, once everything that content says of it is in place. Throws when it turns out to be broken.
    virtual void Loaded() {}
    // Tells each asset that this one holds a `Ref` to; by default those in its fields. One that is not told stays for
    // as long as this does, and for ever when the two refer to each other.
    virtual void VisitAssets(const AssetVisitor& visit) const;
    // By default made from its fields. None for what is shared and never copied.
    virtual std::unique_ptr<Asset> MakeCopy() const;

private:
    friend class Assets;

    // Stays behind when the rest is copied.
    struct OwnersNotes {
        std::string address;
        // The open package that it came from holds one reference, which keeps nothing alive.
        bool isInPackage = false;
        // What the running sweep found out.
        std::uint32_t innerReferences = 0;
        bool isReached = false;

        OwnersNotes() = default;
        OwnersNotes(const OwnersNotes&) {}
        OwnersNotes& operator=(const OwnersNotes&) { return *this; }
    };

    std::string m_name;
    mutable OwnersNotes m_owners;
};

// Owns every asset that was loaded or made. Main thread only.
class Assets {
public:
    // It stays until a sweep finds nobody who refers to it.
    static Asset& Keep(std::unique_ptr<Asset> asset);
    // Another one with the same values; absent for what is never copied.
    template <class T>
    static Ref<T> Copy(const Ref<T>& asset) {
        return CopyOf(*asset).template As<T>();
    }
    // Every `Ref` to it reads absent before this returns.
    static void Destroy(const Ref<Asset>& asset);

    // Frees, at the end of the frame, every asset that only unused assets refer to, and tells how many. At once, what
    // this frame destroyed still counts as a user.
    static Pending<std::size_t> Sweep();
    static std::size_t SweepNow();

    static std::size_t Count();

private:
    friend class Package;
    friend class PackageStore;
    struct State;

    static Ref<Asset> CopyOf(const Asset& asset);
    static void EnterPackage(Asset& asset, std::string address);
    static void LeavePackage(Asset& asset) { asset.m_owners.isInPackage = false; }
    // The memory stays until the end of the frame, since a thing may be ended out of its own call.
    static void Bury(std::unique_ptr<Mortal> dead);
};

template <class T, class... Args>
Ref<T> MakeAsset(Args&&... args) {
    return static_cast<T&>(Assets::Keep(std::make_unique<T>(std::forward<Args>(args)...)));
}

}
