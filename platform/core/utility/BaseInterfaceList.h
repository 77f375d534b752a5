#pragma once

#include "engine/core/Guard.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace Q7NPlatform::Core
{

/// Listeners whom the class that derives from this hands the same call, in their order.
template <class T> class BaseInterfaceList
{
public:
    void Add(T newItem)
    {
        list.push_back(std::move(newItem));
        ++changes;
    }
    /// The first that is equal.
    void Remove(const T& item)
    {
        const auto found = std::ranges::find(list, item);
        if (found == list.end()) return;
        list.erase(found);
        ++changes;
    }

protected:
    /// The walk ends, logged and with false, at a call that fails or changes the list.
    template <class Action, class... Arguments> bool Traverse(Action updateZone, const Arguments&... arguments)
    {
        return Engine::Guard([&]
        {
            const unsigned before = changes;
            for (size_t i = 0; i < list.size(); ++i)
            {
                T item = list[i];
                updateZone(item, arguments...);
                if (changes != before) throw std::logic_error("the list was changed while it was walked");
            }
            return true;
        });
    }

private:
    std::vector<T> list;
    unsigned changes = 0;
};

}
