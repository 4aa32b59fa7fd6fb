#pragma once

#include "engine/base/Text.h"
#include "engine/object/Fields.h"

namespace Ombrin {

// Described records as XML documents: an element for each field, and in it one for each item of a list.
class XmlUtils {
public:
    template <class T>
    static std::string WriteToXmlString(const T& record) {
        return Write(engine::ReadableTypeName(typeid(T)), engine::FieldsOf<T>(), &record);
    }
    // The old file stays until the new one is whole.
    template <class T>
    static bool WriteXmlToFile(const T& record, const std::string& filePath) {
        return WriteFile(filePath, WriteToXmlString(record));
    }

private:
    static std::string Write(const std::string& typeName, const engine::FieldList& fields, const void* record);
    static bool WriteFile(const std::string& filePath, const std::string& text);
};

}
