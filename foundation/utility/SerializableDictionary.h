#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"

/// A dictionary that data assets hold as two lists side by side: {"keys": [1, 2], "values": ["a", "b"]}.
template <class Entries> class DictionaryAsLists : public Entries
{
public:
    using Key = typename Entries::key_type;
    using Value = typename Entries::mapped_type;
    std::vector<Key> keys;
    std::vector<Value> values;

    /// Fills the lists from the entries.
    void OnBeforeStore()
    {
        keys.clear();
        values.clear();
        for (const auto& [key, value] : *this)
        {
            keys.push_back(key);
            values.push_back(value);
        }
    }

protected:
    /// What cannot be added ends it, logged; the entries before it stay.
    template <class ValueAt> void Rebuild(size_t count, ValueAt&& valueAt)
    {
        this->clear();
        Engine::Guard([&]
        {
            for (size_t i = 0; i < count; ++i)
            {
                Value value = valueAt(i);
                const size_t before = this->size();
                Value& place = (*this)[keys[i]];
                if (this->size() == before) throw std::invalid_argument(fmt::format("key {} of a dictionary is there twice", i));
                place = std::move(value);
            }
        });
    }
};

/// Walked in the order in which the keys came.
template <class K, class V> class SerializableDictionary : public DictionaryAsLists<Engine::OrderedMap<K, V>>
{
public:
    /// Keys that have no value of their own take the last one.
    void OnAfterLoad()
    {
        this->Rebuild(this->keys.size(), [&](size_t i) -> V { return this->values.at(std::min(i, this->values.size() - 1)); });
    }
};

/// Walked by ascending keys.
template <class K, class V> class SerializableSortedDictionary : public DictionaryAsLists<std::map<K, V>>
{
public:
    /// Keys without a value are left out.
    void OnAfterLoad()
    {
        this->Rebuild(std::min(this->keys.size(), this->values.size()), [&](size_t i) -> V { return this->values[i]; });
    }
};

template <class D> concept StoredAsLists = std::derived_from<D, DictionaryAsLists<std::map<typename D::Key, typename D::Value>>> ||
                                           std::derived_from<D, DictionaryAsLists<Engine::OrderedMap<typename D::Key, typename D::Value>>>;

template <StoredAsLists D> Engine::Json WriteOwnJson(const D& dictionary)
{
    D stored = dictionary;
    stored.OnBeforeStore();
    return {{"keys", Engine::ToJson(stored.keys)}, {"values", Engine::ToJson(stored.values)}};
}
template <StoredAsLists D> void ReadOwnJson(D& dictionary, const Engine::Json& json)
{
    Engine::FromJson(dictionary.keys, Engine::Member(json, "keys"));
    Engine::FromJson(dictionary.values, Engine::Member(json, "values"));
    dictionary.OnAfterLoad();
}
