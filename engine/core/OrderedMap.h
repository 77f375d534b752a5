#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

namespace Engine
{

/// A dictionary that is walked in the order in which its keys came.
template <class K, class V> class OrderedMap
{
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;

    V& operator[](const K& key)
    {
        const auto [found, isNew] = places.try_emplace(key, items.size());
        if (isNew) items.emplace_back(key, V());
        return items[found->second].second;
    }
    V* Find(const K& key)
    {
        const auto found = places.find(key);
        return found == places.end() ? nullptr : &items[found->second].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const K& key) const { return places.contains(key); }

    bool Remove(const K& key)
    {
        const auto found = places.find(key);
        if (found == places.end()) return false;
        const size_t place = found->second;
        places.erase(found);
        items.erase(items.begin() + std::ptrdiff_t(place));
        for (size_t i = place; i < items.size(); ++i) places[items[i].first] = i;
        return true;
    }

    void clear()
    {
        items.clear();
        places.clear();
    }
    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    auto begin() { return items.begin(); }
    auto end() { return items.end(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

private:
    std::vector<value_type> items;
    std::unordered_map<K, size_t> places;
};

}
