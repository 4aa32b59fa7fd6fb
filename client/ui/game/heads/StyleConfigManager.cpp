/*
 * Looks up text styles by name and turns their configured fonts into sizes, colours and names with
 * defaults. GetStyleInfo loads the configuration when first needed and keeps one StyleInfo for
 * each style found, which reads its values from the configuration on each call.
 */
#include "client/ui/game/heads/StyleConfigManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/codec/Records.h"
#include "schema/config/ui_style.pb.h"

namespace Ombrin {

using engine::Colour;
using namespace Common::Config;

namespace {

constexpr Colour White{1, 1, 1, 1};
constexpr int UsualSize = 24;

int DigitOf(char c) {
    if (c >= '0' && c <= '9')
        return c - '0';
    // Setting this bit makes a capital letter small, so 'C' and 'c' both give 12. Anything that is
    // no hex digit gives 15.
    const char small = static_cast<char>(c | 0x20);
    return small >= 'a' && small <= 'f' ? small - 'a' + 10 : 15;
}

Colour ColourOf(const std::string& text) {
    return StyleConfigManager::GetColorByFFFormat(text, White);
}

}

// Just a pointer into the configuration, which must therefore outlive the style.
StyleInfo::StyleInfo(const CfgStyleInfo& style) : m_font(OMBRIN_PRESENT(&style, font)) {}

const std::string& StyleInfo::fontName() const {
    return (m_font ? *m_font : CfgFont::default_instance()).name();
}

int StyleInfo::size() const {
    return m_font ? m_font->size() : UsualSize;
}

Colour StyleInfo::color() const {
    return m_font ? ColourOf(m_font->color()) : White;
}

bool StyleInfo::isOpenGradient() const {
    // One of the two colours is enough; the one left out is then white.
    return m_font && (!m_font->upcolor().empty() || !m_font->downcolor().empty());
}

Colour StyleInfo::upColor() const {
    return m_font ? ColourOf(m_font->upcolor()) : White;
}

Colour StyleInfo::downColor() const {
    return m_font ? ColourOf(m_font->downcolor()) : White;
}

bool StyleInfo::isOutLine() const {
    return m_font && !m_font->outlinecolor().empty();
}

Colour StyleInfo::outLineColor() const {
    return m_font ? ColourOf(m_font->outlinecolor()) : White;
}

const StyleInfo* StyleConfigManager::GetStyleInfo(const std::string& name) {
    if (name.empty())
        return nullptr;
    if (const auto known = m_styleInfos.find(name); known != m_styleInfos.end())
        return &known->second;
    if (!m_cfgStyleConfig)
        m_cfgStyleConfig = Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgStyleConfig>("style_cfg");
    if (!m_cfgStyleConfig)
        return nullptr;
    const CfgStyleInfo* const style = FindFirst(m_cfgStyleConfig->styleinfo(), &CfgStyleInfo::name, name);
    // Names that aren't found are not stored and are searched for again. Those found keep their
    // address in the map as others are added.
    return style ? &m_styleInfos.emplace(name, *style).first->second : nullptr;
}

Colour StyleConfigManager::GetColorByFFFormat(std::string_view colorFormat, Colour defColor) {
    if (colorFormat.empty())
        return defColor;
    // For "#FF8000" the pairs at 1, 3 and 5 give 255, 128 and 0, so 1, about 0.5 and 0. Position 7
    // is past the end, so alpha is 1.
    const auto channel = [colorFormat](std::size_t at) {
        if (at + 1 >= colorFormat.size())
            return 1.0f;
        return static_cast<float>(DigitOf(colorFormat[at]) * 16 + DigitOf(colorFormat[at + 1])) / 255;
    };
    return {channel(1), channel(3), channel(5), channel(7)};
}

}
