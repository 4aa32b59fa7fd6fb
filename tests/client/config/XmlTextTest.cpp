/*
 * Checks that XML documents are read into protobuf records as the options in the schema direct.
 * The schema is built at run time from text, so the reader has to work through descriptors alone.
 * One record is reused for all documents, which also shows that nothing carries over from one read
 * to the next.
 */
#include "client/config/XmlText.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using namespace google::protobuf;

namespace {

// Covers the ways a field finds its value: xml_attribute and xml_element give the name used in the
// document, and fields without an option, such as closed and tag, are elements under their own
// name.
constexpr const char* ServerList = R"(
    name: "test" dependency: "schema/startup/xml.proto"
    message_type {
        name: "List" options { [Ombrin.xml_root]: "svr_list" }
        field { name: "version" number: 1 type: TYPE_INT32 label: LABEL_OPTIONAL options { [Ombrin.xml_attribute]: "v" } }
        field { name: "closed" number: 2 type: TYPE_BOOL label: LABEL_OPTIONAL }
        field { name: "servers" number: 3 type: TYPE_MESSAGE type_name: "Server" label: LABEL_REPEATED
                options { [Ombrin.xml_element]: "server" } }
    }
    message_type {
        name: "Server"
        field { name: "name" number: 1 type: TYPE_STRING label: LABEL_OPTIONAL options { [Ombrin.xml_attribute]: "n" } }
        field { name: "tag" number: 2 type: TYPE_STRING label: LABEL_REPEATED }
    })";

}

TEST(XmlText, ReadsFieldsFromElementsAndAttributes) {
    FileDescriptorProto file;
    ASSERT_TRUE(TextFormat::ParseFromString(ServerList, &file));
    // The generated pool lies beneath this one so that the dependency on xml.proto resolves. Pool
    // and factory are declared before the record because they must outlive it.
    DescriptorPool pool(DescriptorPool::generated_pool());
    DynamicMessageFactory factory;
    const std::unique_ptr<Record> list(factory.GetPrototype(pool.BuildFile(file)->message_type(0))->New());

    // Unknown names are skipped, blanks around a value are trimmed and an empty tag still adds an
    // entry. Numbers are decimal despite leading zeros, so 010 is 10 and not 8. The root must bear
    // its xml_root name, which is why List is refused.
    const struct {
        const char *document, *record;
    } cases[] = {
        {R"(<svr_list v="12" other="x"><closed> 1 </closed><unknown/><server n="&lt;a&gt;"><tag>b</tag><tag/></server>
            <server/></svr_list>)",
         R"(version: 12 closed: true servers { name: "<a>" tag: "b" tag: "" } servers { })"},
        {"<svr_list v='010'/>", "version: 10"},
        {"<svr_list v='-08'><closed>0</closed></svr_list>", "version: -8 closed: false"},
        {"<svr_list/>", ""},
        {"<svr_list v='5'><closed>maybe</closed></svr_list>", "error"},
        {"<svr_list v=''/>", "error"},
        {"<List/>", "error"},
        {"<svr_list>", "error"},
    };
    for (const auto& [document, record] : cases) {
        std::string error;
        // The bare root after the document with -08 must give an empty record, so each read starts
        // by clearing the old content.
        const bool isRead = Common::ReadXml(document, *list, error);
        EXPECT_EQ(isRead ? list->ShortDebugString() : "error", record) << document;
        EXPECT_EQ(isRead, error.empty()) << document;
        EXPECT_TRUE(isRead || list->ByteSizeLong() == 0) << "nothing of a refused document stays";
    }
}
