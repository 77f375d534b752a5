/*
 * Reads a long file through a map, tells it in steps of 100,000 bytes where reading has got to,
 * and checks that the bytes stay the same, even after a jump back to the start.
 */
#include "engine/store/MappedFile.h"

#include "engine/store/Folders.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(MappedFile, IsTheSameWhereverItHasBeenRead)
{
    std::string bytes;
    while (bytes.size() < 2'500'000) bytes += fmt::format("{} ", bytes.size());
    const std::filesystem::path path = Folders::Data() / "long";
    WriteFile(path, bytes);
    const MappedFile file(path);
    for (size_t at = 0; at < bytes.size(); at += 100'000) file.MoveOn(at, at + 100'000);
    file.MoveOn(bytes.size(), 0); // a tune that begins again
    EXPECT_TRUE(file.Bytes() == bytes);
    EXPECT_THROW(MappedFile(Folders::Data() / "missing"), std::system_error);
}
