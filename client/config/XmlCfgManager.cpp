#include "client/config/XmlCfgManager.h"

#include "client/config/CfgSaveMgr.h"
#include "client/config/GameConfigConst.h"
#include "client/config/XmlText.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"

namespace Ombrin::Common {

XmlCfgManager& XmlCfgManager::GetInstance() {
    return engine::Service<XmlCfgManager>::Get();
}

bool XmlCfgManager::OnInit(const std::string& confFolder) {
    Clear();
    return CfgSaveMgr::OpenPack(confFolder, Config::GameConfigConst::XmlConfigFileName,
                                [&](const std::string& path) { m_pack.emplace(path); });
}

void XmlCfgManager::Clear() {
    m_pack.reset();
    for (auto& [name, record] : m_records)
        m_earlierRecords.push_back(std::move(record));
    m_records.clear();
}

const Record* XmlCfgManager::GetXmlConfigByName(std::string_view xmlName) {
    if (!m_pack)
        return nullptr;
    if (const auto known = m_records.find(xmlName); known != m_records.end())
        return known->second.get();
    std::unique_ptr<const Record> record;
    try {
        const auto stored = m_pack->Find(xmlName);
        if (!stored)
            return nullptr;
        record = m_pack->ReadRecord(*stored);
    } catch (const std::exception& error) {
        engine::LogInfo("XmlDatabase Get {0} fail : {1}", xmlName, error.what());
    }
    return m_records.emplace(xmlName, std::move(record)).first->second.get();
}

std::optional<std::string> XmlCfgManager::GetXMLBytesByName(std::string_view xmlName, std::string& xmlType) {
    xmlType.clear();
    const auto stored = m_pack ? m_pack->Find(xmlName) : std::nullopt;
    if (!stored)
        return std::nullopt;
    xmlType = m_pack->TypeName(stored->typeKey);
    return m_pack->ReadBytes(*stored);
}

std::vector<std::string> XmlCfgManager::GetAllXmlList() const {
    return m_pack ? m_pack->Names() : std::vector<std::string>();
}

bool XmlCfgManager::ParseDocument(std::string_view text, Record& record) {
    if (text.empty())
        return false;
    std::string error;
    if (ReadXml(text, record, error))
        return true;
    engine::LogWarning("{0}", error);
    return false;
}

}
