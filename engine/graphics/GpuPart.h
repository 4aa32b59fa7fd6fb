#pragma once

namespace engine {

// What a back end keeps for a texture, a mesh or a shader. It goes with its owner, or stays behind when the back end
// ended first.
class GpuPart {
public:
    virtual ~GpuPart() = default;
};

// The back end's own slot in an asset. A copied asset starts without.
class GpuSlot {
public:
    GpuSlot() = default;
    GpuSlot(const GpuSlot&) {}
    GpuSlot& operator=(const GpuSlot&) {
        m_part.reset();
        return *this;
    }

    // None when the part was made by another back end.
    template <class T>
    T* As() const {
        return dynamic_cast<T*>(m_part.get());
    }
    template <class T>
    T& Fill(std::unique_ptr<T> part) {
        T& made = *part;
        m_part = std::move(part);
        return made;
    }
    void Empty() { m_part.reset(); }
    explicit operator bool() const { return m_part != nullptr; }

private:
    std::unique_ptr<GpuPart> m_part;
};

}
