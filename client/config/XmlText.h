#pragma once

#include "schema/codec/Records.h"

namespace Ombrin::Common {

// Fills a record from an XML document, as the options of "schema/startup/xml.proto" say. What the document lacks has
// its default, what the record lacks is passed over. False, with the reason, when the text is no such document; the
// record is empty then.
bool ReadXml(std::string_view text, Record& record, std::string& error);
// The same from a file; what goes wrong is logged.
bool ReadXmlFromFile(const std::string& filePath, Record& record);

}
