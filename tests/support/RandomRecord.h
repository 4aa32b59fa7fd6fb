/*
 * Fills a protobuf message of whatever type through reflection, so that tests need no code for
 * each record. It walks the declared fields, draws how many values each one gets, and calls itself
 * for nested messages. All choices come from the caller's generator, so the same seed and the same
 * order of calls give the same records.
 */
#pragma once

#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include <random>

namespace Ombrin {

// Sets about half of the fields, nested ones included, often to their default.
inline void FillAtRandom(google::protobuf::Message& record, std::mt19937& random, int depth = 0) {
    using google::protobuf::FieldDescriptor;
    const google::protobuf::Reflection& fields = *record.GetReflection();
    const google::protobuf::Descriptor& type = *record.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        // Takes pointers to the setter and the adder of one type, and calls the one that fits the
        // field.
        const auto put = [&](auto set, auto add, auto value) {
            if (field->is_repeated())
                (fields.*add)(&record, field, value);
            else
                (fields.*set)(&record, field, value);
        };
        using R = google::protobuf::Reflection;
        // A single field is set 0 or 1 times, a repeated one gets 0 to 2 elements.
        for (unsigned count = random() % (field->is_repeated() ? 3 : 2); count > 0; --count) {
            const bool useDefault = random() % 2 == 0;
            switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                put(&R::SetInt32, &R::AddInt32, useDefault ? field->default_value_int32() : static_cast<int>(random()));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                put(&R::SetInt64, &R::AddInt64, useDefault ? field->default_value_int64() : -int64_t(random()));
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                put(&R::SetUInt32, &R::AddUInt32, useDefault ? field->default_value_uint32() : uint32_t(random()));
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                put(&R::SetUInt64, &R::AddUInt64, useDefault ? field->default_value_uint64() : uint64_t(random()));
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                put(&R::SetFloat, &R::AddFloat, useDefault ? field->default_value_float() : float(random()) / 7);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                // With a default of false, useDefault gives false and its opposite gives true;
                // with a default of true it is the other way round.
                put(&R::SetBool, &R::AddBool, useDefault == field->default_value_bool());
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                // Lengths reach 149, and from 128 on the length itself takes two bytes on the
                // wire.
                put(&R::SetString, &R::AddString,
                    useDefault ? field->default_value_string() : std::string(random() % 150, 'x'));
                break;
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // Ends the descent for records that contain themselves: a message at depth 4 gets
                // no nested ones.
                if (depth < 4)
                    FillAtRandom(field->is_repeated() ? *fields.AddMessage(&record, field)
                                                      : *fields.MutableMessage(&record, field),
                                 random, depth + 1);
                break;
            default:
                // Enumerations and doubles end up here.
                ADD_FAILURE() << field->full_name() << " is of a kind that no record uses";
            }
        }
    }
}

}
