#include "engine/core/SmallBlocks.h"

#include <cstdlib>
#include <new>

// Pieces, tasks and lists come and go by the hundred in each move and each frame. So the main thread keeps the small blocks of memory that
// it is done with, by their size, and hands them out again: that takes it a few steps, where the system's heap takes a hundred. Each is a
// block of that heap, which anybody may also free.

static long allocations = 0;
long Engine::Allocations() { return allocations; }

#if !__has_feature(address_sanitizer)

namespace
{

// By the sizes that the heap has itself: 8, 24, 40 and so on.
constexpr size_t ShelfOf(size_t size) { return (size + 7) / 16; }
constexpr size_t SizeOn(size_t shelf) { return shelf * 16 + 8; }

constexpr size_t Largest = SizeOn(63);
constexpr size_t MostKept = 1 << 16; // bytes of one size

struct Block
{
    Block* next;
};
struct Shelf
{
    Block* first;
    size_t kept; // bytes
};
constinit Shelf shelves[ShelfOf(Largest) + 1]{};

constinit thread_local bool isMain = false;
[[maybe_unused]] const bool begins = isMain = true;

}

void* operator new(size_t size)
{
    const size_t number = ShelfOf(size);
    if (isMain)
    {
        ++allocations;
        if (size <= Largest && shelves[number].first)
        {
            Shelf& shelf = shelves[number];
            shelf.kept -= SizeOn(number);
            return std::exchange(shelf.first, shelf.first->next);
        }
    }
    if (void* const memory = std::malloc(SizeOn(number))) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept { std::free(memory); }

void operator delete(void* memory, size_t size) noexcept
{
    const size_t number = ShelfOf(size);
    if (!memory || !isMain || size > Largest || shelves[number].kept >= MostKept) return std::free(memory);
    Shelf& shelf = shelves[number];
    shelf.kept += SizeOn(number);
    shelf.first = new (memory) Block{shelf.first};
}

#endif
