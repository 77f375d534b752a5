#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"
#include "foundation/serialization/RecordBytes.h"

#include <memory>

// Level files, the snapshot of a level in progress and the game save are records: fields one after another, in the order in
// which the record describes them, headed by the length of the whole. A reader takes the fields that lie within that length,
// so an older, shorter record leaves the newer fields as constructed, and what a newer one has beyond them is skipped.
//
//     struct TileData : FixedRecordBase<TileData>
//     {
//         bool visible = false;
//         Array<int> dropDirections;
//         std::vector<EntityData> entities;
//         DESCRIBE_RECORD(TileData, visible, dropDirections, entities)
//     };
//
//     const Bytes bytes = Serialize(tile);
//     const auto again = Deserialize<TileData>(bytes);
//
// Files exist that hold these bytes: new fields go to the end, and none ever leaves or changes its type.

namespace Q7NModule::FixedRecords
{

class AbstractFixedRecordBase;

/// Writes and reads the records of one type for those who know it only at run time.
class IDeserializeFormatter
{
public:
    virtual std::unique_ptr<AbstractFixedRecordBase> Deserialize(std::string_view bytes) const = 0;
    virtual Bytes Serialize(const AbstractFixedRecordBase& record) const = 0; // throws std::bad_cast for another type

protected:
    ~IDeserializeFormatter() = default;
};

class AbstractFixedRecordBase
{
public:
    virtual ~AbstractFixedRecordBase() = default;
    virtual const IDeserializeFormatter& Formatter() const = 0;

protected:
    AbstractFixedRecordBase() = default;
    AbstractFixedRecordBase(const AbstractFixedRecordBase&) = default;
    AbstractFixedRecordBase& operator=(const AbstractFixedRecordBase&) = default;

    virtual void OnPreSerialized() const {}
    virtual void OnPostSerialized() const {}
    virtual void OnPreDeserialized() {}
    virtual void OnPostDeserialized() {}

private:
    template <class Record> friend class FixedRecordFormatter;
};

template <class T> void SerializePrimitive(RecordWriter& to, const T& value);
template <class T> void DeserializePrimitive(RecordReader& from, T& value);

template <class Record> class FixedRecordFormatter final : public IDeserializeFormatter
{
public:
    static void Serialize(RecordWriter& to, const Record& record)
    {
        const AbstractFixedRecordBase& hooks = record;
        hooks.OnPreSerialized();
        const size_t start = to.Begin();
        const auto write = [&](std::string_view, auto field) { SerializePrimitive(to, record.*field); };
        Record::DescribeMembers(write);
        hooks.OnPostSerialized();
        to.End(start);
    }

    /// The record is one that was just constructed.
    static void Deserialize(RecordReader& from, Record& record)
    {
        AbstractFixedRecordBase& hooks = record;
        hooks.OnPreDeserialized();
        const int64_t start = from.Position();
        int32_t length = 0;
        from.Read(length);
        const int64_t end = start + length;
        const auto read = [&](std::string_view, auto field)
        {
            if (from.Position() < end) DeserializePrimitive(from, record.*field);
        };
        Record::DescribeMembers(read);
        hooks.OnPostDeserialized();
        from.GoTo(end);
    }

    std::unique_ptr<AbstractFixedRecordBase> Deserialize(std::string_view bytes) const override
    {
        auto record = std::make_unique<Record>();
        RecordReader from(bytes);
        Deserialize(from, *record);
        return record;
    }
    Bytes Serialize(const AbstractFixedRecordBase& record) const override
    {
        RecordWriter to;
        Serialize(to, dynamic_cast<const Record&>(record));
        return to.TakeBytes();
    }
};

/// What a record derives from, naming itself, and also the record that it adds fields to, if there is one.
template <class Record, class Parent = AbstractFixedRecordBase> class FixedRecordBase : public Parent
{
public:
    static const IDeserializeFormatter& OwnFormatter()
    {
        static const FixedRecordFormatter<Record> formatter;
        return formatter;
    }
    const IDeserializeFormatter& Formatter() const override { return OwnFormatter(); }
};

/// A count and the elements.
template <class T> struct ListFormatter
{
    static void Serialize(RecordWriter& to, const std::vector<T>& list)
    {
        to.WriteCount(list.size());
        for (const T& item : list) SerializePrimitive(to, item);
    }
    static void Deserialize(RecordReader& from, std::vector<T>& list)
    {
        int32_t count = 0;
        from.Read(count);
        list.clear(); // and no room made for what the count only promises
        for (int32_t i = 0; i < count; ++i) DeserializePrimitive(from, list.emplace_back());
    }
};

/// A count and the entries, each key before its value.
template <class K, class V> struct DictionaryFormatter
{
    static void Serialize(RecordWriter& to, const Engine::OrderedMap<K, V>& dictionary)
    {
        to.WriteCount(dictionary.size());
        for (const auto& [key, value] : dictionary)
        {
            SerializePrimitive(to, key);
            SerializePrimitive(to, value);
        }
    }
    static void Deserialize(RecordReader& from, Engine::OrderedMap<K, V>& dictionary)
    {
        int32_t count = 0;
        from.Read(count);
        dictionary.clear();
        for (int32_t i = 0; i < count; ++i)
        {
            K key{};
            V value{};
            DeserializePrimitive(from, key);
            DeserializePrimitive(from, value);
            if (dictionary.Contains(key)) throw std::invalid_argument("a dictionary has the same key twice");
            dictionary[key] = std::move(value);
        }
    }
};

template <class T> constexpr bool IsRecord = std::derived_from<T, AbstractFixedRecordBase>;
template <class T> constexpr bool IsList = false;
template <class T> constexpr bool IsList<std::vector<T>> = true;
template <class T> constexpr bool IsDictionary = false;
template <class K, class V> constexpr bool IsDictionary<Engine::OrderedMap<K, V>> = true;
template <class T> constexpr bool IsOptionalRecord = false;
template <class T> constexpr bool IsOptionalRecord<std::optional<T>> = IsRecord<T>;
template <class T> constexpr bool IsNullableList = false;
template <class T> constexpr bool IsNullableList<NullableList<T>> = IsRecord<T>;

/// Writes a value of any type that a record may hold. Fails for a record that is absent.
template <class T> void SerializePrimitive(RecordWriter& to, const T& value)
{
    if constexpr (IsRecord<T>) FixedRecordFormatter<T>::Serialize(to, value);
    else if constexpr (IsOptionalRecord<T>)
    {
        if (!value) throw Engine::NullReference("an absent record cannot be written");
        SerializePrimitive(to, *value);
    }
    else if constexpr (IsNullableList<T>)
    {
        if (value) SerializePrimitive(to, *value);
        else to.WriteCount(0);
    }
    else if constexpr (IsList<T>) ListFormatter<typename T::value_type>::Serialize(to, value);
    else if constexpr (IsDictionary<T>) DictionaryFormatter<typename T::key_type, typename T::mapped_type>::Serialize(to, value);
    else if constexpr (std::is_enum_v<T>) to.Write(int32_t(value));
    else to.Write(value);
}

template <class T> void DeserializePrimitive(RecordReader& from, T& value)
{
    if constexpr (IsRecord<T>)
    {
        value = T();
        FixedRecordFormatter<T>::Deserialize(from, value);
    }
    else if constexpr (IsOptionalRecord<T>) FixedRecordFormatter<typename T::value_type>::Deserialize(from, value.emplace());
    else if constexpr (IsNullableList<T>) DeserializePrimitive(from, value.emplace());
    else if constexpr (IsList<T>) ListFormatter<typename T::value_type>::Deserialize(from, value);
    else if constexpr (IsDictionary<T>) DictionaryFormatter<typename T::key_type, typename T::mapped_type>::Deserialize(from, value);
    else if constexpr (std::is_enum_v<T>)
    {
        int32_t number = 0;
        from.Read(number);
        value = T(number);
    }
    else from.Read(value);
}

/// The bytes of a whole record.
template <class Record> requires IsRecord<Record> Bytes Serialize(const Record& record)
{
    RecordWriter to;
    FixedRecordFormatter<Record>::Serialize(to, record);
    return to.TakeBytes();
}

/// Reads the record at the start; what comes after it is ignored. Throws when bytes are missing.
template <class Record> requires IsRecord<Record> Record Deserialize(std::string_view bytes)
{
    Record record;
    RecordReader from(bytes);
    FixedRecordFormatter<Record>::Deserialize(from, record);
    return record;
}

}
