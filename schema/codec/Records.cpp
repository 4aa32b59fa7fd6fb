/*
 * Looks up the record types compiled into the program and makes empty records of them.
 */
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace google::protobuf;

const RecordType* FindRecordType(std::string_view typeName) {
    return DescriptorPool::generated_pool()->FindMessageTypeByName(std::string(typeName));
}

// The type has to be one from the generated pool, as FindRecordType gives it, and not null.
std::unique_ptr<Record> NewRecord(const RecordType* type) {
    return std::unique_ptr<Record>(MessageFactory::generated_factory()->GetPrototype(type)->New());
}

}
