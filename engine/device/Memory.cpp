#include "engine/device/Memory.h"

#include <malloc.h>

namespace Engine
{

int64_t Memory::AllocatedBytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return int64_t(heap.uordblks + heap.hblkhd);
}

int64_t Memory::ReservedBytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return int64_t(heap.arena + heap.hblkhd);
}

}
