#pragma once

#include "client/config/XmlPack.h"

namespace Ombrin::Common {

// The named configurations. One is decoded once and then shared: nobody changes it, and pointers to it stay good until
// the end of the run. What is not there, or is broken, reads as none. Main thread only.
class XmlCfgManager {
public:
    static XmlCfgManager& GetInstance();

    // Opens the pack in this folder, and unpacks it first where that is needed. Without a whole pack every look-up
    // gives none.
    bool OnInit(const std::string& confFolder);
    void Clear();

    template <class T>
    const T* GetXmlConfigByName(std::string_view xmlName) {
        const Record* record = GetXmlConfigByName(xmlName);
        return record && record->GetDescriptor() == T::descriptor() ? static_cast<const T*>(record) : nullptr;
    }
    const Record* GetXmlConfigByName(std::string_view xmlName);

    // The message and the name of its type, for scripts. Throws std::runtime_error when the pack is broken there.
    std::optional<std::string> GetXMLBytesByName(std::string_view xmlName, std::string& xmlType);
    std::vector<std::string> GetAllXmlList() const;

    // A record from an XML document; none, with a warning, when the text is no such document.
    template <class T>
    static std::optional<T> GetXmlConfigByText(std::string_view text) {
        std::optional<T> record(std::in_place);
        if (!ParseDocument(text, *record))
            record.reset();
        return record;
    }

private:
    static bool ParseDocument(std::string_view text, Record& record);

    std::optional<Config::XmlPack> m_pack;
    // None for one that is broken: it is read, and logged, once.
    std::map<std::string, std::unique_ptr<const Record>, std::less<>> m_records;
    // Those of packs that are closed by now; somebody may still hold them.
    std::vector<std::unique_ptr<const Record>> m_earlierRecords;
};

// The configuration of this name, or an empty one.
template <class T>
const T& Configuration(std::string_view xmlName) {
    const T* config = XmlCfgManager::GetInstance().GetXmlConfigByName<T>(xmlName);
    return config ? *config : T::default_instance();
}

}
