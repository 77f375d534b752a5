#include "engine/device/Memory.h"

#include "engine/core/Program.h"

#include <malloc.h>

namespace Engine
{

// Left to itself the heap learns to keep blocks as large as a piece of music, and never gives their memory back. What each frame needs for
// its drawing stays: to return and fetch it again would take a tenth of the frame.
static const AtStart returnsLargeBlocks(StartStage::Earliest, []
{
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
});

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
