#pragma once

#include "engine/object/Asset.h"

namespace engine {

// Content as it is.
class BytesAsset : public Asset {
public:
    BytesAsset(std::string type, std::string bytes) : m_type(std::move(type)), m_bytes(std::move(bytes)) {}

    // The ending of its file, ".png", or the type that a data asset names.
    const std::string& Type() const { return m_type; }
    const std::string& Bytes() const { return m_bytes; }

private:
    std::string m_type;
    std::string m_bytes;
};

class TextAsset : public BytesAsset {
public:
    using BytesAsset::BytesAsset;

    // Without a byte-order mark.
    std::string_view Text() const {
        const std::string_view text = Bytes();
        return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
    }
};

}
