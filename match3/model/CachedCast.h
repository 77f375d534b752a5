#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace Gildrake
{

/// A dynamic_cast for what the board asks hundreds of times a move. Objects with the same table of virtual functions have the same
/// layout, so the answer is kept by that table; two that share a place would push each other out, so there are many. For the main thread
/// only.
template <class To, class From> requires std::is_polymorphic_v<From> To* CachedCast(From* from)
{
    struct Answer
    {
        uintptr_t table;
        std::ptrdiff_t offset;
    };
    constexpr std::ptrdiff_t None = PTRDIFF_MIN;
    static constinit std::array<Answer, 1024> answers{};

    if (!from) return nullptr;
    uintptr_t table;
    std::memcpy(&table, static_cast<const void*>(from), sizeof table);
    char* const address = static_cast<char*>(const_cast<void*>(static_cast<const void*>(from)));
    Answer& answer = answers[table * 0x9E3779B97F4A7C15u >> 54];
    if (answer.table != table) [[unlikely]]
    {
        const void* found = dynamic_cast<To*>(from);
        answer = {table, found ? static_cast<const char*>(found) - address : None};
    }
    return answer.offset == None ? nullptr : static_cast<To*>(static_cast<void*>(address + answer.offset));
}

}
