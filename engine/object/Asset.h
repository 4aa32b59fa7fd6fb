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

}
