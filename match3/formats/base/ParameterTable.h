#pragma once

#include "match3/formats/base/LevelConverter.h"
#include "match3/model/parameters/GoalParameters.h"

#include <typeindex>

namespace Gildrake::BaseSerializer
{

/// How a class of parameters is written and read. Both throw what is wrong.
struct Converter
{
    Payload (*write)(const Parameter&, ISerializer&);
    std::unique_ptr<Parameter> (*read)(const Payload&, ISerializer&);
};

/// The classes of parameters that one of the forms has a record for, and how those who know only the base write and read them.
class ParameterTable
{
public:
    /// Form says how a record of any class is encoded: Write(record, serializer) and Read(record, payload, serializer).
    template <class Form, class T> bool Add()
    {
        if constexpr (std::derived_from<T, Parameter>)
            Add(typeid(T), {[](const Parameter& parameter, ISerializer& serializer) -> Payload
            { return Form::Write(static_cast<const T&>(parameter), serializer); },
                            [](const Payload& payload, ISerializer& serializer) -> std::unique_ptr<Parameter>
            {
                auto parameter = std::make_unique<T>();
                Form::Read(*parameter, payload, serializer);
                Engine::Guard([&] { parameter->OnDeserialize(); }); // the fields that were read stay
                return parameter;
            }});
        return true;
    }
    void Add(const std::type_info& type, const Converter& converter) { rows.emplace(type, converter); } // a class keeps its first

    // Both throw what is wrong.
    Payload Write(const Parameter& parameter, ISerializer& serializer) const
    {
        return Find(typeid(parameter), serializer).write(parameter, serializer);
    }
    std::unique_ptr<Parameter> Read(const Payload& payload, const std::type_info& type, ISerializer& serializer) const
    {
        if (!payload) throw Engine::NullReference("there is no record");
        return Find(type, serializer).read(payload, serializer);
    }

private:
    const Converter& Find(const std::type_info& type, const ISerializer& serializer) const
    {
        if (const auto row = rows.find(type); row != rows.end()) return row->second;
        const ParameterTable* const additions = serializer.Additions();
        if (!additions || !additions->rows.contains(type)) throw std::invalid_argument("levels have no record for this class");
        return additions->rows.at(type);
    }

    std::unordered_map<std::type_index, Converter> rows;
};

}

/// Lists the fields of a record in one of the forms, in their order. A record that others hold stands before them.
///     RECORD(ColorAndGoalParameter, Color, AutoCalculated, Goal)
/// One whose fields are not simply members of its class says what they are:
///     RECORD_OF(CountParameter) { field("count", record.Durability); }
#define RECORD(Class, ...) \
    RECORD_OF(Class) { ENGINE_EACH(RECORD_FIELD, , __VA_ARGS__) }
#define RECORD_FIELD(unused, member) field(#member, record.member);
#define RECORD_OF(Class) \
    template <> struct Layout<Class> \
    { \
        static void Visit(auto& field, Class& record); \
    }; \
    static const bool ENGINE_JOIN(isKnown, __LINE__) = Form::Table().Add<Form, Class>(); \
    void Layout<Class>::Visit([[maybe_unused]] auto& field, [[maybe_unused]] Class& record)
