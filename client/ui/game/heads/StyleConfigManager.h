#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Colour.h"

namespace Ombrin {

namespace Common::Config {
class CfgFont;
class CfgStyleConfig;
class CfgStyleInfo;
}

// How texts of one style look. What the configuration leaves out has its default.
class StyleInfo {
public:
    explicit StyleInfo(const Common::Config::CfgStyleInfo& style);

    const std::string& fontName() const;
    int size() const;
    engine::Colour color() const;
    // From one colour above to another one below.
    bool isOpenGradient() const;
    engine::Colour upColor() const;
    engine::Colour downColor() const;
    bool isOutLine() const;
    engine::Colour outLineColor() const;

private:
    // None for a style without a font.
    const Common::Config::CfgFont* m_font;
};

// The text styles of the named configuration "style_cfg".
class StyleConfigManager : public Singleton<StyleConfigManager> {
public:
    // None when no style has this name. The same one each time, until the end of the run.
    const StyleInfo* GetStyleInfo(const std::string& name);

    // "#RRGGBBAA": the first character does not matter, channels that are missing are full, and so is a digit that is
    // none. A text that is too short for a channel is white.
    static engine::Colour GetColorByFFFormat(std::string_view colorFormat, engine::Colour defColor);

private:
    const Common::Config::CfgStyleConfig* m_cfgStyleConfig = nullptr;
    std::map<std::string, StyleInfo> m_styleInfos;
};

}
